/*
 * Shows one tick box for each channel rule whose source has a name here, and collects the ticks in
 * a copy of the given data. The choice leaves the popup only when the OK button sends that copy as
 * an event.
 */
#include "qel/gameplay/chat/view/ChooseChannelMediator.h"

#include <map>

#include "engine/widgets/CheckBox.h"
#include "engine/widgets/Label.h"
#include "qel/gameplay/develop/model/Player.h"

namespace qel {

void ChooseChannelMediator::enterWithData(const ChatSources& data) {
  std::map<std::string, const char*> names{
      {ChannelId::kWorld, "Chat_World"}, {ChannelId::kTeamBattle, "Chat_Partners"}, {ChannelId::kSystem, "Chat_News"}};
  const auto& system = get<ChatSystem>();
  if (system.mayTalkIn(ChatTabType::kUnion)) names[ChannelId::kUnion] = "Chat_Club";
  if (system.mayTalkIn(ChatTabType::kTeam)) names[ChannelId::kTeam] = "Chat_Team";
  if (!world().get<Player>().getGroupId().empty()) names[ChannelId::kCamp] = "Chat_Camp";
  // Rules that get no box below stay in the copy, so they go back unchanged with the event.
  _data = data;
  for (const auto& [source, on] : data.rules) {
    const auto name = names.find(source);
    // The player is in no such club, team or camp.
    if (name == names.end()) continue;
    auto& box = child("main.sources").add(child("source").clone()).as<CheckBox>();
    box.caption().setText(text(name->second));
    box.setOn(on);
    // `id` is a copy, because `source` only refers to an entry of the caller's data.
    keep(box.changed().connect([this, id = source](bool ticked) { _data.rules[id] = ticked; }));
  }
  onTap("main.btn_ok", [this] {
    dispatch(EVT_CHAT_CHOOSE_CHAT_CHANNEL, _data);
    close();
  });
}

}  // namespace qel
