#include "qel/gameplay/home/view/EntranceWidget.h"

#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "engine/widgets/Tab.h"
#include "qel/base/Events.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/develop/model/unlock/UnlockSystemRow.h"
#include "qel/gameplay/stage/model/Stages.h"

namespace qel {

namespace {

/// Short enough for a small card: "Level 13", "Win 1-8".
std::string shortCondition(World& world, std::string_view function) {
  const Value& condition = world.config().row<UnlockSystemRow>(function).condition;
  if (condition.has("LEVEL"))
    return world.strings().get("Home_OpensAtLevel", Value::map({{"level", condition["LEVEL"]}}));
  if (const BaseStagePoint* point = world.get<Stages>().getPointById(condition["STAGE"].view())) {
    const std::string number = std::to_string(point->getOwner().getIndex()) + "-" + std::to_string(point->getIndex());
    return world.strings().get("Home_OpensAtStage", Value::map({{"stage", number}}));
  }
  return {};
}

}  // namespace

FoldedEntrances foldEntrances(std::vector<const HomeEntrance*> entrances, std::size_t room) {
  if (entrances.size() <= room) return {std::move(entrances), {}};
  // "More" needs a place, too.
  const auto last = entrances.begin() + static_cast<std::ptrdiff_t>(room) - 1;
  return {{entrances.begin(), last}, {last, entrances.end()}};
}

EntranceWidget::EntranceWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _entrance(*data.entrance) {
  // A button that holds more than its caption has the name among it.
  view.child<Label>(view.find("title") ? "title" : "name").setText(text(_entrance.name));
  showPicture();
  const auto enter = [this] { get<HomeEntrances>().enter(_entrance); };
  onTap(view, enter);
  // To say what opens it.
  if (auto* button = dynamic_cast<Button*>(&view)) keep(button->refused().connect(enter));
  for (const char* ending : {"", "_btn"}) setClickEnv("home." + _entrance.id + ending, view);
  redPoint(view, [this] { return get<HomeEntrances>().hasNew(_entrance); });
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
    static_cast<Button&>(view()).setPicture(Pictures::icon(_entrance.icon, 52));
}

void EntranceWidget::refresh() {
  const bool open = SystemKeeper(world()).isUnlock(_entrance.unlock).unlocked;
  if (auto* button = dynamic_cast<Button*>(&view())) button->setEnabled(open);
  if (auto* tab = dynamic_cast<Tab*>(&view())) tab->setEnabled(open);
  if (Node* bubble = view().find("bubble")) {
    const std::string waiting = open && _entrance.bubble ? _entrance.bubble() : std::string();
    bubble->setVisible(!waiting.empty());
    if (!waiting.empty()) bubble->child<Sprite>("waiting").setPicture(Pictures::icon(waiting, 26));
  }
  showSubtitle();
}

/// On a card a tag says it, and until the door is open what opens it.
void EntranceWidget::showSubtitle() {
  const bool open = SystemKeeper(world()).isUnlock(_entrance.unlock).unlocked;
  const std::string later = _entrance.subtitle ? _entrance.subtitle() : std::string();
  if (auto* subtitle = dynamic_cast<Label*>(view().find("subtitle"))) subtitle->setText(later);
  Node* tag = view().find("tag");
  if (!tag) return;
  const std::string words = open ? later : shortCondition(world(), _entrance.unlock);
  tag->setVisible(!words.empty());
  tag->child("closed").setVisible(!open);
  tag->child<Label>("words").setText(words);
}

}  // namespace qel
