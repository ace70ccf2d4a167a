#include "qel/battle/view/BattleScreenEffectLayer.h"

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Festivity.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/battle/view/PaperScraps.h"
#include "qel/battle/view/TotalDmgWidget.h"

namespace qel {

namespace {

constexpr float kEntranceScale = 1.9f;

class Flash : public Node {
 public:
  explicit Flash(Color color) : _color(color) { setTouchable(false); }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override {
    PaperBrush(renderer, world, look).fill({0, 0, size().width, size().height}, 0, _color);
  }

 private:
  Color _color;
};

}  // namespace

BattleScreenEffectLayer::BattleScreenEffectLayer(std::shared_ptr<const Tempo> tempo)
    : _tempo(std::move(tempo)),
      _scraps(&make<PaperScraps>()),
      _words(&make<BattleNumbers>()),
      _total(&make<TotalDmgWidget>()) {
  setTouchable(false);
  _scraps->setZ(2);
  _words->setZ(3);
}

Node& BattleScreenEffectLayer::setSize(Size size) {
  _total->setPosition(size.width / 2, size.height - 108);
  return Node::setSize(size);
}

void BattleScreenEffectLayer::showEntrance(std::string_view figure, std::string_view skill, const SkillPapers& papers,
                                           bool left) {
  const float side = left ? -1.0f : 1.0f;
  const Vec2 middle{size().width / 2 + side * 235, size().height / 2 + 40};
  Node& entrance = make<Node>();
  entrance.setPosition(middle);
  Burst& burst = entrance.make<Burst>();
  burst.setPaper(papers.color);
  burst.setSize({400, 330}).setScale(0.4f).setRotation(-12).setPosition(0, 20);
  burst.run(together({scaleTo(0.3f, 1).eased(Ease::outBack), rotateTo(0.3f, 0).eased(Ease::outBack)}));

  Figure& hero = entrance.make<Figure>(figure, kEntranceScale);
  hero.setScale({-side, 1});
  hero.setTempo(_tempo);
  hero.setPose("ready");
  hero.setFace("fierce", "shout");
  hero.setPosition(side * 420, -hero.height() * 0.52f);
  hero.run(qel::moveTo(0.26f, {0, -hero.height() * 0.52f}).eased(Ease::outBack));

  Panel& ribbon = entrance.make<Panel>("ribbon");
  Label& name = ribbon.make<Label>(skill, Skin::text("heading"));
  ribbon.setSize({std::max(220.0f, name.size().width + 90), 54}).setPosition(0, -150).setScale({0, 1});
  name.setPosition(ribbon.size().width / 2, 29);
  ribbon.run(sequence({delay(0.08f), scaleTo(0.24f, 1).eased(Ease::outBack)}));

  _scraps->burst(middle, 60, papers, 0, 620);
  entrance.run(sequence({delay(0.78f), together({moveBy(0.18f, {side * 620, 0}).eased(Ease::inQuad)}), removeSelf()}));
}

void BattleScreenEffectLayer::announce(std::string_view text, float seconds) {
  Panel& ribbon = make<Panel>("ribbon");
  Label& label = ribbon.make<Label>(text, Skin::text("heading"));
  ribbon.setSize({std::max(260.0f, label.size().width + 110), 58});
  ribbon.setPosition(size().width / 2, size().height / 2 + 130).setScale({0, 1});
  label.setPosition(ribbon.size().width / 2, 31);
  ribbon.run(sequence({scaleTo(0.26f, 1).eased(Ease::outBack), delay(seconds),
                       scaleTo(0.16f, {0, 1}).eased(Ease::inQuad), removeSelf()}));
}

void BattleScreenEffectLayer::note(std::string_view text, bool left) {
  Panel& paper = make<Panel>("tag");
  Label& label = paper.make<Label>(text, Skin::text("heading 22"));
  paper.setSize({label.size().width + 36, 38});
  paper.setPosition(size().width / 2 + (left ? -304.0f : 304.0f), size().height - 148).setRotation(2).setScale({0, 1});
  label.setPosition(paper.size().width / 2, 20);
  paper.run(sequence({scaleTo(0.22f, 1).eased(Ease::outBack), delay(1), scaleTo(0.14f, {0, 1}), removeSelf()}));
}

void BattleScreenEffectLayer::shout(std::string_view text, float seconds) {
  Node& node = make<Node>();
  node.setPosition(size().width / 2, size().height / 2 + 60);
  Label& label = node.make<Label>(text, TextStyle{.font = Font::Title,
                                                  .size = 44,
                                                  .color = Color::hex(0xFFF8EE),
                                                  .outlineWidth = 6,
                                                  .outline = Color::hex(0x7A1B35)});
  Node& burst = node.make<Burst>();
  burst.setSize({label.size().width + 200, 190}).setZ(-1).setRotation(-12);
  node.setScale(0.4f);
  burst.run(rotateTo(0.3f, 0).eased(Ease::outBack));
  node.run(sequence({scaleTo(0.24f, 1).eased(Ease::outBack), delay(seconds),
                     scaleTo(0.16f, {1.1f, 0}).eased(Ease::inQuad), removeSelf()}));
}

void BattleScreenEffectLayer::celebrate(std::string_view text) {
  Node& rain = make<Confetti>(70);
  rain.setSize(size()).setPosition(size().width / 2, size().height * 1.5f);
  rain.run(moveBy(1.1f, {0, -size().height}).eased(Ease::outQuad));
  shout(text, 1.5f);
}

void BattleScreenEffectLayer::fly(std::string_view icon, Vec2 from, Vec2 to) {
  Node& thing = make<Sprite>(Pictures::icon(icon, 30));
  const Vec2 start = fromWorld(from), end = fromWorld(to);
  thing.setPosition(start).setScale(0.4f);
  thing.run(scaleTo(0.2f, 1).eased(Ease::outBack));
  const Vec2 middle = (start + end) * 0.5f + Vec2{0, 90};
  thing.run(sequence({bezierTo(0.5f, middle, middle, end).eased(Ease::inQuad), removeSelf()}));
}

void BattleScreenEffectLayer::flash(Color color, float opacity, float seconds) {
  Node& sheet = make<Flash>(color);
  sheet.setSize(size()).setPosition(size().width / 2, size().height / 2).setOpacity(opacity);
  sheet.run(sequence({fadeOut(seconds), removeSelf()}));
}

}  // namespace qel
