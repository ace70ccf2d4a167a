/*
 * Lets the player edit a text of limited length and answers with the new words and whether they
 * differ from the old ones.
 */
#include "qel/gameplay/arena/view/ArenaManifestoTipMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "qel/base/widgets/InputTips.h"

namespace qel {

void ArenaManifestoTipMediator::enterWithData(const EditDeclaration& data) {
  // A limit of 0 means that the caller sets none, so the configured one applies.
  const auto most = data.maxCount ? data.maxCount : world().config().constant("Arena_Slogan_MaxWords").asInt();
  auto& words = view().child<EditBox>("words");
  words.setMaxLength(most);
  words.setText(data.content);
  refuseBadWords(*this, words, child("okbtn"), "Input_Tip5", words.text());
  setText("hint", text("Arean_Text53", Value::map({{"count", most}})));
  // Compared with the opening text, so words changed and then restored count as unchanged.
  onTap("okbtn",
        [this, &words, before = data.content] { close({.changed = words.text() != before, .content = words.text()}); });
  for (const auto& event : {EVT_ARENA_GETDATACLOSEVIEW, EVT_ARENA_REFRESHARENABYERROR})
    mapEvent(event, [this](const None&) { QelPopupViewMediator::close(); });
}

}  // namespace qel
