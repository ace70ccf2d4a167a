/*
 * Puts event points on screens, reports to the server what the player finds, and shows the answers
 * as a chain of popups. A newly shown view leads to showEventPoints(), which looks up its ids and
 * creates the widgets. After a find, showGifts() shows rewards, then skills, then the offer of a
 * further reward; each popup starts the next step when it closes, and an accepted offer enters the
 * chain again. The combo of the day runs apart from this: beginCombo() stores it before a fight,
 * and checkComboEvent() compares it with what was played.
 */
#include "qel/gameplay/eventpoints/controller/EventPointsSystem.h"

#include <algorithm>
#include <cctype>

#include "config/ConfigReader.h"
#include "engine/LayoutRules.h"
#include "protocol/eventpoints.h"
#include "qel/base/AlertView.h"
#include "qel/base/Events.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/battle/controller/PerformedCombos.h"
#include "qel/battle/view/api.h"
#include "qel/gameplay/common/GetRewardView.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/eventpoints/api.h"
#include "qel/gameplay/eventpoints/view/CompanionEggWidget.h"
#include "qel/gameplay/eventpoints/view/EventPointWidgets.h"

namespace qel {

EventPointsSystem::EventPointsSystem(Client& client) : Service(client), _comboEvent(client.world()) {
  mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
    // A view that is shown again is skipped, or it would get a second layer of event points.
    // `this->` is needed because the constructor's parameter hides the method client().
    if (!shown.again) showEventPoints(*this->client().scene().topView(), shown.view);
  });
}

void EventPointsSystem::showEventPoints(ScreenPart& screen, std::string_view viewName) {
  std::string rowId(viewName);
  // front() must not be called on an empty string, and toupper() needs a value that isn't
  // negative, hence the test and the cast.
  if (!rowId.empty()) rowId.front() = static_cast<char>(std::toupper(static_cast<unsigned char>(rowId.front())));
  std::vector<std::string> ids;
  const auto row = world().config().row<"SystemEggs">(rowId + "Eggs");
  for (const Value& id : row["EventPoint"].items()) ids.push_back(id.text());
  // Stops here if no widget would be created, so the screen gets no empty layer.
  if (getCanShowCount(ids) == 0) return;
  constexpr int kAboveContent = 50;
  auto place = std::make_shared<LayoutRules>();
  place->free = true;
  if (row["At"].view() == "top") place->at = {0.5f, 1};
  if (row["At"].view() == "bottom left") place->at = {0, 0};
  Node& layer = screen.view().add(std::make_unique<Node>(), kAboveContent);
  layer.setSize({1136, 640}).setLayoutRules(std::move(place));
  createEventPointToView(ids, screen, layer);
}

// Uses the same test as createEventPointToView(), so 0 means that no widget would be made. Ids
// without an event point aren't counted.
int EventPointsSystem::getCanShowCount(const std::vector<std::string>& ids) const {
  return static_cast<int>(std::ranges::count_if(ids, [this](const std::string& id) {
    const BaseEventPoint* point = getEventPointDataById(id);
    return point && point->isCanCreate();
  }));
}

void EventPointsSystem::createEventPointToView(const std::vector<std::string>& ids, ScreenPart& screen, Node& parent) {
  for (const std::string& id : ids)
    if (BaseEventPoint* point = getEventPointDataById(id); point && point->isCanCreate())
      createEventPointWidget(screen, parent, *point);
}

void EventPointsSystem::requestTriggerEventPoint(const std::string& id, Value choices,
                                                 std::function<void(const Value&)> done) {
  ask(protocol::eventpoints::kTriggerEventPoint, {id, choices.isNull() ? Value("") : std::move(choices)},
      [this, done = std::move(done)](const Value& data) {
        // The caller handles the answer before the listeners of the event hear of it.
        if (done) done(data);
        dispatch(EVT_EVEVTPOINTS_DONE);
      });
}

void EventPointsSystem::showGifts(const std::string& id, const Value& answer) {
  const auto skills = readFields<std::vector<std::string>>(answer["skills"]);
  const auto rewards = readFields<Rewards>(answer["rewards"]);
  // Holds copies of the id and the skills, since it may run long after this method has returned,
  // when the reward popup closes. Without rewards it runs at once.
  const auto next = [this, id, skills] { showBuffs(skills, [this, id] { askToContinue(id); }); };
  rewards.empty() ? next() : popup(kGetRewardView, {.rewards = rewards}, [next](const None&) { next(); });
}

// Shows the first skill and calls itself with the rest when the popup closes. Two skills give two
// popups in a row, then `done` runs; an empty list runs it immediately.
void EventPointsSystem::showBuffs(std::vector<std::string> skills, std::function<void()> done) {
  if (skills.empty()) return done();
  const std::string first = skills.front();
  skills.erase(skills.begin());
  popup(kEventPointsGetBuffView, {first}, [=, this](const None&) { showBuffs(skills, done); });
}

void EventPointsSystem::askToContinue(const std::string& id) {
  const BaseEventPoint* point = getEventPointDataById(id);
  // The chain of gifts ends here if nothing further is on offer. It also ends if the player
  // declines, as only kOK sends a request.
  if (!point || point->getContinueReward().empty()) return;
  popup(kAlertView,
        {.title = text("Common_Notice"),
         .content = text(point->getEvent()["continueText"].view()),
         .okText = text("StageEP_GoOn"),
         .cancelText = text("StageEP_Leave"),
         .sureBtn = true,
         .cancelBtn = true},
        [this, id](const AlertAnswer& answer) {
          if (answer.response == AlertResponse::kOK) requestContinueReward(id);
        });
}

void EventPointsSystem::requestContinueReward(const std::string& id) {
  ask(protocol::eventpoints::kContinueReward, Value::map({{"eventPointId", id}}), [this, id](const Value& data) {
    dispatch(EVT_EVEVTPOINTS_DONE);
    // Leads back to askToContinue() after the gifts, so the offers go on, one question per round,
    // until none is left or the player declines.
    showGifts(id, data);
  });
}

void EventPointsSystem::showCompanionEgg(ScreenPart& screen, Node& place) {
  screen.bindWidget<CompanionEggWidget>(place);
}

void EventPointsSystem::requestTriggerEventEgg(const std::string& eggType) {
  ask(protocol::eventpoints::kTriggerEventEgg, {eggType}, [this](const protocol::eventpoints::FoundRewards& data) {
    dispatch(EVT_YOLANTU_REFRESH);
    popup(kGetRewardView, {.rewards = data.rewards.read(), .title = {}, .desc = text("EP_Egg_Hatched")});
  });
}

BattleChain EventPointsSystem::beginCombo(const Value& comboArt) {
  // A null `comboArt` leaves the stored combo as it was, so the test below can still find an
  // earlier one.
  _comboEvent.syncComboArt(comboArt);
  if (_comboEvent.getHasReceived() || _comboEvent.getComboArt().empty()) return {};
  std::string costs;
  // Joins the costs with no-break spaces, so that the list isn't torn apart at a line end: 1, 2, 3
  // becomes "1 2 3".
  for (const int cost : _comboEvent.getComboArt()) costs += (costs.empty() ? "" : "\u00A0") + std::to_string(cost);
  return {.costs = _comboEvent.getComboArt(),
          .wanted = text("Combo_OfTheDay", Value::map({{"costs", costs}})),
          .done = text("Combo_Done")};
}

// Reduces the recording to the combos of this player, found by the rid, and leaves the comparison
// to the other overload.
void EventPointsSystem::checkComboEvent(const BattleRecorder& fight, const std::function<void()>& done) {
  checkComboEvent(performedCombos(fight, world().get<Player>().getRid()), done);
}

void EventPointsSystem::checkComboEvent(const std::vector<std::vector<int>>& performed,
                                        const std::function<void()>& done) {
  const auto earned = [this](const std::vector<int>& combo) { return _comboEvent.isEarnedBy(combo); };
  // One matching combo is enough, and several still lead to a single request. Without a match
  // `done` runs at once.
  std::ranges::any_of(performed, earned) ? requestTriggerComboReward(done) : done();
}

// Once the reward popup opens, `done` waits until the player has closed it.
void EventPointsSystem::requestTriggerComboReward(const std::function<void()>& done) {
  const auto showReward = [this, done](const protocol::eventpoints::FoundRewards& found) {
    popup(kGetRewardView, {.rewards = found.rewards.read(), .title = {}, .desc = text("Combo_Danced")},
          [done](const None&) { done(); });
  };
  ask(protocol::eventpoints::kTriggerComboReward, {}, showReward, done);
}

}  // namespace qel
