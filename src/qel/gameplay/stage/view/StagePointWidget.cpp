/*
 * Draws one point of a map. The constructor sets what stays the same: name, number, portrait and
 * the tap on the gift. updateView() sets what depends on the point's state and on whether the
 * player goes on there, and can be called again at any change, because it sets each part's
 * visibility both ways. The two animations only move or scale the view and play a sound. The
 * widget keeps a reference to the point, which must outlive it.
 */
#include "qel/gameplay/stage/view/StagePointWidget.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Skin.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "protocol/stage.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/gameplay/stage/controller/MapWay.h"
#include "qel/gameplay/stage/controller/StageSystem.h"
#include "qel/gameplay/stage/model/BaseStagePoint.h"
#include "qel/gameplay/stage/model/HardStagePoint.h"
#include "qel/gameplay/stage/view/MapPictures.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

constexpr float kPointHeadSize = 62;
constexpr float kStarSize = 20;

// The order of the tests decides: a chosen boss is Open, and a locked boss is still Boss. For the
// rest, every state but Locked gives Passed, so a point that can be fought but isn't chosen looks
// like a passed one.
DiscTone toneOf(const BaseStagePoint& point, PointState state, bool chosen) {
  if (chosen) return DiscTone::Open;
  if (point.isBoss()) return DiscTone::Boss;
  return state == PointState::Locked ? DiscTone::Locked : DiscTone::Passed;
}

/// Bosses and minigames show a portrait instead of the point's number.
bool showsPortrait(const BaseStagePoint& point) { return point.isBoss() || point.isGame(); }

/// Whether the first victory would give a hero that the player already has.
bool bringsOwnedHero(World& world, const BaseStagePoint& point) {
  // Reads the reward from the point's row and compares each hero in it with the player's heroes.
  // An empty reward gives false.
  const Rewards first = world.get<RewardSystem>().getContent(point.getConfig()["FirstKillReward"].view());
  return std::ranges::any_of(first, [&world](const Reward& reward) {
    return reward.type == RewardType::kHero && world.get<HeroList>().hasHero(reward.code);
  });
}

}  // namespace

// `data.point` is dereferenced at once, so it must not be null, although that is its default.
StagePointWidget::StagePointWidget(Client& client, Node& view, Data data)
    : BaseWidget(client, view), _point(*data.point) {
  // With this anchor, setPosition() places the middle of the disc and not the middle of the
  // layout.
  view.setAnchor(kFoot);
  setText("name", _point.getName());
  setText("number", std::to_string(_point.getIndex()));
  // Changes a copy of the label's style, so that everything but the colour stays as the layout has
  // it.
  TextStyle ink = label("number").style();
  ink.color = Color::hex(0x5B2A55);
  label("number").setStyle(ink);
  // Set for every point, but showRewardState() shows the gift only while a hard point's rewards
  // can be claimed. One request asks for both rewards.
  onTap("gift", [this] { get<StageSystem>().requestHardPointReward(_point.getId(), protocol::stage::kBothRewards); });
  if (showsPortrait(_point)) {
    Node& head = child("head").add(makePortrait(_point.getHeadId(), kPointHeadSize, Color::hex(0xF5594F)));
    head.setPosition(kPointHeadSize / 2, kPointHeadSize / 2);
  }
}

void StagePointWidget::updateView(bool chosen) {
  const PointState state = stateOf(_point);
  const bool passed = state == PointState::Passed;
  view().child<Sprite>("disc").setPicture(pointDisc(toneOf(_point, state, chosen)));
  // The number and the lock can't show together, as they need different states. A point that is
  // neither passed nor locked shows neither.
  child("number").setVisible(passed && !chosen && !showsPortrait(_point));
  child("lock").setVisible(state == PointState::Locked && !showsPortrait(_point));
  child("head").setVisible(showsPortrait(_point) && !chosen);
  // A target is left out if the first victory gives a hero the player already has. The level text
  // below replaces it even then, because the player must learn which level opens the point.
  std::string target = bringsOwnedHero(world(), _point) ? std::string() : _point.getTarget();
  if (nextLockedByLevel(_point.getOwner()) == &_point)
    target = text("Stage_Level", Value::map({{"num", _point.getOpenLevel()}}));
  setText("target", target);
  child("target").setVisible(!passed && !target.empty());
  child("stars").setVisible(passed);
  // "edge" is a gap between the disc and the name. Once the point is passed, the stars are in its place.
  child("edge").setVisible(!passed);
  showRewardState();
  if (passed) showStars(child("stars"), _point.getStarCount(), _point.getTotalStarCount(), kStarSize);
  label("name").setStyle(Skin::text(state == PointState::Locked ? "small quiet" : "small"));
}

/// Shows the state of a hard point's rewards: not earned yet, ready to be claimed, or all claimed.
void StagePointWidget::showRewardState() {
  // A point that isn't hard counts as kUnFinish, which hides the gift and the "taken" mark. The
  // chest therefore also tests `hard`, or ordinary points would show one.
  const auto* hard = dynamic_cast<const HardStagePoint*>(&_point);
  const auto status = hard ? hard->getRewardStatus() : kHardPointRewardStatus::kUnFinish;
  child("gift").setVisible(status == kHardPointRewardStatus::kCanGet);
  child("taken").setVisible(status == kHardPointRewardStatus::kAllGet);
  child("chest").setVisible(hard && status == kHardPointRewardStatus::kUnFinish);
}

// The view shrinks to 0.4 at once and stays small during `wait`. Then the sound plays and it grows
// to full size in 0.34 seconds, going slightly beyond it on the way.
void StagePointWidget::showUnlockAnim(float wait) {
  view().setScale(0.4f);
  view().run(sequence({delay(wait), call([this] { get<Audio>().play("Se_Alert_Pass_Level"); }),
                       scaleTo(0.34f, 1).eased(Ease::outBack)}));
}

// The jump ends at the position the view has at this call, so the view must already be in its
// place.
void StagePointWidget::showPointAllPassAnim(float wait) {
  view().run(sequence({delay(wait), call([this] { get<Audio>().play("Se_Alert_Pass_Level"); }),
                       jumpTo(0.45f, view().position(), 34, 1)}));
}

}  // namespace qel
