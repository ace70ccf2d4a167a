/*
 * Compares the amount of every Savings activity with the one noted when the home view was last
 * shown, and animates an increase. The constructor only subscribes to EVT_VIEW_SHOWN; from there
 * checkSavings() updates _known, and showGrowth() starts the pictures and writes the deadline into
 * _bubbles. hasBubble() compares that deadline with the server time, so an expired entry can stay
 * in the map without harm.
 */
#include "qel/gameplay/activity/view/SavingsFlight.h"

#include "engine/Action.h"
#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/QelAreaViewMediator.h"
#include "qel/base/QelSceneMediator.h"
#include "qel/gameplay/activity/api.h"
#include "qel/gameplay/activity/model/Savings.h"
#include "qel/gameplay/home/api.h"

namespace qel {

// Seconds for which the activity's entrance has a bubble after the savings have grown.
constexpr int kBubbleSeconds = 10;

SavingsFlight::SavingsFlight(Client& client) : Actor(client) {
  mapEvent<ViewShown>(EVT_VIEW_SHOWN, [this](const ViewShown& shown) {
    if (shown.view == kHomeView.name) checkSavings();
  });
}

bool SavingsFlight::hasBubble(const std::string& activityId) const {
  const auto found = _bubbles.find(activityId);
  return found != _bubbles.end() && world().serverMillis() < found->second;
}

void SavingsFlight::checkSavings() {
  for (const BaseActivity* activity : get<ActivitySystem>().getActivityList().getAll()) {
    const auto* savings = dynamic_cast<const Savings*>(activity);
    if (!savings) continue;
    const double now = savings->getSaveAmount();
    // A new run is inserted with its present amount and `first` is true, so nothing flies. Later
    // visits store the new amount whichever way it went: after 100, a 150 shows growth, a 120 is
    // only noted, and a 130 then counts as growth again.
    const auto [known, first] = _known.try_emplace(activity->getRunId(), now);
    if (const double before = std::exchange(known->second, now); !first && now > before)
      showGrowth(client().scene().topView()->view(), activity->getId());
  }
}

void SavingsFlight::showGrowth(Node& home, const std::string& activityId) {
  constexpr int kPictures = 5, kAboveAll = 1000;
  // Seconds until the opening animation of the home screen is over, and seconds that a picture flies.
  constexpr float kArrive = 0.4f, kFlight = 0.5f;
  Node* entrance = home.find("left." + activityId);
  // Without an entrance of its own the activity uses left_more. If that is missing too, no bubble
  // is noted, although checkSavings() has stored the new amount already.
  if (!entrance) entrance = home.find("left.left_more");
  if (!entrance) return;
  const std::string picture = get<ActivitySystem>().getActivityById(activityId)->getIcon();
  _bubbles[activityId] = world().serverMillis() + kBubbleSeconds * 1000;
  const Vec2 from = home.fromWorld(home.child("main").worldBounds().center());
  const Vec2 to = home.fromWorld(entrance->worldBounds().center());
  float wait = kArrive;
  for (int i = 0; i < kPictures; ++i, wait += 0.01f * static_cast<float>(world().random().random(2, 4))) {
    auto& flying = home.make<Sprite>(Pictures::icon(picture, 44));
    flying.setPosition(from).setZ(kAboveAll).setOpacity(0).setTouchable(false);
    flying.run(sequence({delay(wait), fadeIn(0.01f), moveTo(kFlight, to).eased(Ease::inSine), removeSelf()}));
  }
  Node& bubble = entrance->child("bubble");
  bubble.child<Sprite>("waiting").setPicture(Pictures::icon(picture, 26));
  // `wait` has grown once more since the last picture got its delay, so the bubble appears just
  // after that picture lands, about 1.0 to 1.1 seconds from now.
  bubble.setVisible(false).run(sequence({delay(wait + kFlight), show(), delay(kBubbleSeconds), hide()}));
}

}  // namespace qel
