#include "qel/gameplay/home/view/EntranceWidget.h"

#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/Tab.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"

namespace qel {

FoldedEntrances foldEntrances(std::vector<const HomeEntrance*> entrances, std::size_t room) {
  if (entrances.size() <= room) return {std::move(entrances), {}};
  // The entrance "More" takes one of the places.
  const auto last = entrances.begin() + static_cast<std::ptrdiff_t>(room) - 1;
  return {{entrances.begin(), last}, {last, entrances.end()}};
}

EntranceWidget::EntranceWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _entrance(*data.entrance) {
  // Layouts with a second line have the name in a label "title".
  view.child<Label>(view.find("title") ? "title" : "name").setText(text(_entrance.name));
  showPicture();
  const auto enter = [this] { get<HomeEntrances>().enter(_entrance); };
  onTap(view, enter);
  // A tap on a disabled button says what unlocks the entrance.
  if (auto* button = dynamic_cast<Button*>(&view)) keep(button->refused().connect(enter));
  for (const char* ending : {"", "_btn"}) setClickEnv("home." + _entrance.id + ending, view);
  Node& point = redPoint(view, [this] { return get<HomeEntrances>().hasNew(_entrance); });
  if (view.find("tag")) badge(point, [this, &point] { moveBesideTag(point); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &EntranceWidget::refresh);
  if (_entrance.subtitle) every(1, [this] { showSubtitle(); });
  refresh();
}

void EntranceWidget::showPicture() {
  if (auto* icon = dynamic_cast<Sprite*>(view().find("icon")))
    icon->setPicture(Pictures::icon(_entrance.icon));
  else if (auto* tab = dynamic_cast<Tab*>(&view()))
    tab->setPicture(Pictures::icon(_entrance.icon, 40));
  else
    view().as<Button>().setPicture(Pictures::icon(_entrance.icon, 52));
}

void EntranceWidget::refresh() {
  // An open list of entrances loses those whose time is over.
  view().setVisible(!_entrance.shown || _entrance.shown());
  const bool open = SystemKeeper(world()).isUnlock(_entrance.unlock).unlocked;
  if (auto* button = dynamic_cast<Button*>(&view())) button->setEnabled(open);
  if (auto* tab = dynamic_cast<Tab*>(&view())) tab->setEnabled(open);
  if (Node* icon = view().find("icon")) GameStyle::setClosed(*icon, !open);
  if (Node* bubble = view().find("bubble")) {
    const std::string waiting = open && _entrance.bubble ? _entrance.bubble() : std::string();
    bubble->setVisible(!waiting.empty());
    if (!waiting.empty()) bubble->child<Sprite>("waiting").setPicture(Pictures::icon(waiting, 26));
  }
  showSubtitle();
}

/// On a card the subtitle stands in a tag. While the entrance is locked, the tag says what unlocks it.
void EntranceWidget::showSubtitle() {
  const SystemKeeper::Unlock unlock = SystemKeeper(world()).isUnlock(_entrance.unlock);
  const std::string later = _entrance.subtitle ? _entrance.subtitle() : std::string();
  if (auto* subtitle = dynamic_cast<Label*>(view().find("subtitle"))) subtitle->setText(later);
  Node* tag = view().find("tag");
  if (!tag) return;
  const std::string words = unlock ? later : unlock.brief;
  // Moves the red point beside the tag, once the tag has been laid out.
  if (words != tag->child<Label>("words").text()) after(0, [this] { refreshRedPoints(); });
  tag->setVisible(!words.empty());
  tag->child("lock").setVisible(!unlock);
  tag->child<Label>("words").setText(words);
}

/// The tag may be wider than the card, on whose corner the red point lies. Then the point moves to the end of the tag.
void EntranceWidget::moveBesideTag(Node& redPoint) {
  if (!child("tag").visible()) return;
  const Rect tag = child("tag.words").parent()->worldBounds();
  const float end = view().fromWorld({tag.right(), tag.y}).x + 4;
  if (redPoint.position().x < end) redPoint.setPosition(end, redPoint.position().y);
}

}  // namespace qel
