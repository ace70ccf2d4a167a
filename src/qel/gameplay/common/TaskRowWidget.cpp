/*
 * Fills one row from a TaskRow, whose state decides the colours, the progress, the dimming and
 * what the stub offers. The constructor and later updates both go through show(), which may get a
 * different task each time, so it sets the parts again instead of relying on what the row showed
 * before.
 */
#include "qel/gameplay/common/TaskRowWidget.h"

#include <algorithm>

#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"

namespace qel {

TaskRowWidget::TaskRowWidget(Client& client, Node& view, Data data) : BaseWidget(client, view) { show(data); }

void TaskRowWidget::show(const TaskRow& task) {
  using State = TaskRow::State;
  // A row with a reward to claim is light, so its texts are dark.
  const bool ready = task.state == State::Ready;
  const Surface surface = ready ? Surface::Lit : Surface::Night;
  for (const char* part : {"ticket", "stub"}) view().child<Panel>(part).setLook(ready ? "lit flat" : "plum flat");
  // Style and words are set together because the surface, and with it the right text colour, can
  // change from one call to the next.
  const auto write = [&](const char* path, const std::string& words, const char* style) {
    label(path).setStyle(Skin::text(style, surface));
    setText(path, words);
  };
  write("ticket.title", task.title, "heading 22 left");
  write("ticket.desc", task.desc, "small quiet left");
  child("ticket.tag").setVisible(!task.tag.empty());
  setText("ticket.tag.text", task.tag);
  child("ticket.picture").setVisible(!task.picture.empty());
  // Without a picture the sprite is hidden and just keeps its old one.
  if (!task.picture.empty()) view().child<Sprite>("ticket.picture").setPicture(task.picture);

  child("ticket.progress").setVisible(task.state == State::Going && task.needed > 0);
  // Progress beyond the goal is capped: 75 of 60 is shown as 60/60 with a full bar.
  const std::int64_t done = std::min(task.done, task.needed);
  setText("ticket.progress.count", GameStyle::amountText(done) + "/" + GameStyle::amountText(task.needed));
  // This avoids a division by zero; the progress is hidden in that case anyway.
  if (task.needed > 0)
    view()
        .child<Bar>("ticket.progress.bar")
        .setPercent(100 * static_cast<float>(done) / static_cast<float>(task.needed));

  Node& rewards = child("ticket.rewards");
  // The entries of the task shown before have to go, or the new rewards would be added to them.
  rewards.removeChildren();
  for (const Reward& reward : task.rewards) {
    Node& entry = rewards.add(child("reward").clone());
    entry.setVisible(true);
    entry.child<Sprite>("icon").setPicture(get<IconFactory>().createPic(reward.code));
    entry.child<Label>("amount").setStyle(Skin::text("number small", surface));
    entry.child<Label>("amount").setText(GameStyle::amountText(reward.amount));
    get<IconFactory>().bindTouchHander(entry, reward);
  }

  child("ticket").setOpacity(task.state == State::Received ? 130 : 255);
  // A task still going has a stub only if `go` is set. Whenever the stub is visible, exactly one
  // of its three parts is: "btn_get" when ready, "btn_go" when going, "got" when received.
  const bool stub = task.state != State::Going || task.go;
  child("stub").setVisible(stub);
  child("holes").setVisible(stub);
  child("stub.btn_get").setVisible(ready);
  child("stub.btn_go").setVisible(task.state == State::Going && task.go);
  child("stub.got").setVisible(task.state == State::Received);
  // Calling an empty std::function throws, so a missing callback is replaced by one that does
  // nothing.
  onTap(
      "stub.btn_get", task.claim ? task.claim : [] {});
  onTap(
      "stub.btn_go", task.go ? task.go : [] {});
}

}  // namespace qel
