#include "qel/gameplay/hero/view/HeroStageWidget.h"

#include <algorithm>

#include "engine/Action.h"
#include "engine/Backdrop.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Rays.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/FittingFigure.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/utils/Audio.h"

namespace qel {

namespace {

// The height of a hero on the podium, in design pixels.
constexpr float kHeight = 384;
// The highest scale of a figure, so that small heroes stay small.
constexpr float kMaxScale = 2.3f;

}  // namespace

HeroStageWidget::HeroStageWidget(Client& client, Node& place) : BaseWidget(client, place) {
  _light = &place.make<Node>();
  _light->setSize({700, 520}).setTouchable(false).setVisible(false);
  Node& rays = _light->make<Rays>();
  rays.setSize({900, 900}).setPosition(350, 260);
  Node& burst = _light->make<Burst>();
  burst.setSize({560, 430}).setPosition(350, 260);
}

void HeroStageWidget::setHero(const std::string& heroId, bool owned) {
  if (!_figure || _heroId != heroId) {
    if (_figure) _figure->remove();
    _heroId = heroId;
    _figure = &view().add(fittingFigure(heroId, kHeight, kMaxScale));
    const Vec2 podium = view().as<Backdrop>().podium();
    _figure->setPosition(podium);
    _figure->setScale(0.92f);
    _figure->run(scaleTo(0.22f, 1).eased(Ease::outBack));
    // The figure's own rectangle is only a point between its feet, so another node takes the taps.
    if (Node* old = view().find("hero_touch")) old->remove();
    Node& touch = view().make<Node>();
    touch.setName("hero_touch").setAnchor({0.5f, 0}).setPosition(podium).setSize({240, kHeight});
    onTap(touch, [this] { runBehavioralAction("skill" + std::to_string(_skillsShown++ % 3 + 1)); });
    _light->setPosition(podium.x, podium.y + kHeight * 0.45f);
  }
  GameStyle::setUnowned(*_figure, !owned);
}

Vec2 HeroStageWidget::facePosition() const { return {_figure->position().x, _figure->position().y + kHeight * 0.62f}; }
Vec2 HeroStageWidget::besideHead() const { return view().toWorld({facePosition().x, facePosition().y + 90}); }

void HeroStageWidget::dropIn() {
  const Vec2 podium = _figure->position();
  _figure->setPosition(podium.x, podium.y + kHeight + 40);
  _figure->run(sequence({moveTo(0.34f, podium).eased(Ease::inCubic), call([this] { _figure->play("win"); })}));
}

void HeroStageWidget::runStandAction() { _figure->play("stand", true); }
void HeroStageWidget::runBehavioralAction(std::string_view action) {
  if (!action.empty()) _figure->play(action);
}

void HeroStageWidget::playUpAnim(std::function<void()> done) {
  _light->stopActions();
  // While the light is still there from the last step, sound and gesture don't start again.
  if (!_light->visible()) {
    get<Audio>().play("Se_Effect_Common_Levelup");
    _figure->play("win");
    _light->setVisible(true).setScale(0.5f).setRotation(-12);
  }
  constexpr float kGrows = 0.26f, kStays = 0.7f, kGoes = 0.16f;
  _light->run(rotateTo(kGrows, 0).eased(Ease::outBack));
  _light->run(sequence(
      {scaleTo(kGrows, 1).eased(Ease::outBack), delay(kStays), scaleTo(kGoes, 0).eased(Ease::inQuad), hide()}));
  // `done` is not part of the light's actions, because the next celebration may cut those short.
  if (done) after(kGrows + kStays + kGoes, std::move(done));
}

void HeroStageWidget::flyToHero(const Picture& picture, Vec2 from) {
  Node& flying = view().add(std::make_unique<Sprite>(picture), Backdrop::kBeforeCurtain + 10);
  const Vec2 start = view().fromWorld(from), target = facePosition();
  const float side = std::max({flying.size().width, flying.size().height, 1.0f});
  flying.setTouchable(false).setPosition(start).setScale(56 / side);
  flying.run(rotateTo(0.34f, -40));
  flying.run(sequence(
      {bezierTo(0.34f, {start.x - 60, start.y + 130}, {target.x + 140, target.y + 90}, target), removeSelf()}));
}

}  // namespace qel
