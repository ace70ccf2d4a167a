/*
 * Shows effects over the whole screen, mostly as short-lived child nodes that run a sequence of
 * actions and remove themselves at its end. The scraps and the total damage are made once and
 * stay. A ribbon and an entrance carry names, by which later calls find them again. Announcements
 * share one slot: announce() fills it, unrollRibbon() empties it and calls itself after each
 * ribbon until nothing waits. An entrance or a shout first clears both the ribbon and the slot.
 */
#include "qel/battle/view/BattleScreenEffectLayer.h"

#include <utility>

#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/Skin.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Confetti.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"
#include "qel/battle/view/BattleNumbers.h"
#include "qel/battle/view/PaperScraps.h"
#include "qel/battle/view/TotalDmgWidget.h"

namespace qel {

namespace {

constexpr const char* kRibbon = "ribbon";
constexpr const char* kEntrance = "entrance";

constexpr float kEntranceScale = 1.9f;

class Flash : public Node {
 public:
  // The sheet covers the whole screen, so it must not catch the taps meant for what lies below.
  explicit Flash(Color color) : _color(color) { setTouchable(false); }
  void draw(Renderer& renderer, const Transform& world, const Look& look) override {
    PaperBrush(renderer, world, look).fill({0, 0, size().width, size().height}, 0, _color);
  }

 private:
  Color _color;
};

/// A strip of paper, torn along both edges.
class TornStrip : public Node {
 public:
  explicit TornStrip(Color color) : _color(color) {}
  void draw(Renderer& renderer, const Transform& world, const Look& look) override {
    constexpr int kTeeth = 40;
    const auto edge = [&](int tooth, float inset, float y) {
      // Computed from the tooth's number instead of drawn by lot, so that the edge looks the same
      // in every frame. Teeth 0 to 4 are 0, 6, 12, 3 and 9 pixels deep, then the pattern repeats.
      // Here y merely tells the upper edge from the lower one.
      const float bite = 6.0f * static_cast<float>((tooth * 37 + (y > 0 ? 5 : 0)) % 5) / 2;
      return Vec2{size().width * static_cast<float>(tooth) / kTeeth,
                  y > 0 ? size().height - inset - bite : inset + bite};
    };
    const auto sheet = [&](float inset, Color top, Color bottom) {
      // 41 pairs of corners enclose 40 quads of two triangles each. The highest index is 81.
      Vertex corners[2 * (kTeeth + 1)];
      std::uint16_t indexes[6 * kTeeth];
      for (int tooth = 0; tooth <= kTeeth; ++tooth) {
        corners[2 * tooth] = {edge(tooth, inset, 1), {}, top};
        corners[2 * tooth + 1] = {edge(tooth, inset, 0), {}, bottom};
        // The last pair only closes the fortieth quad. Without the break, a forty-first would be
        // written behind the end of the indexes.
        if (tooth == kTeeth) break;
        const auto first = static_cast<std::uint16_t>(2 * tooth);
        constexpr std::uint16_t kQuad[] = {0, 1, 2, 1, 3, 2};
        for (int i = 0; i < 6; ++i) indexes[6 * tooth + i] = static_cast<std::uint16_t>(first + kQuad[i]);
      }
      renderer.mesh(nullptr, corners, indexes, world, look);
    };
    // The light sheet lies below the coloured one. Both have the same teeth, so a light rim of 9
    // pixels remains along the edges.
    sheet(0, Color::hex(0xFFF6DF), Color::hex(0xF6D9A4));
    sheet(9, _color.mixed(Color::hex(0x2A1040), 0.25f), _color.mixed(Color::hex(0x2A1040), 0.6f));
  }

 private:
  Color _color;
};

/// The spotlight on a hero who comes up through the floor, see showEntrance().
class Beam : public Node {
 public:
  explicit Beam(Color color) : _color(color) {}
  void draw(Renderer& renderer, const Transform& world, const Look& look) override {
    const float width = size().width, height = size().height;
    const Color lit = _color.mixed(Color::hex(0xFFF6DF), 0.5f);
    // The beam is 40 % of the width at the top, where it is faint, and widens to the full width
    // near the floor, where it is brightest. The glow is the pool of light in which it ends.
    const Vertex corners[] = {{{width * 0.3f, height}, {}, lit.withAlpha(30)},
                              {{width * 0.7f, height}, {}, lit.withAlpha(30)},
                              {{0, height * 0.16f}, {}, lit.withAlpha(190)},
                              {{width, height * 0.16f}, {}, lit.withAlpha(190)}};
    constexpr std::uint16_t kQuad[] = {0, 2, 1, 1, 2, 3};
    renderer.mesh(nullptr, corners, kQuad, world, look);
    PaperBrush(renderer, world, look).glow({width / 2, height * 0.2f}, width * 0.62f, lit.withAlpha(200));
  }

 private:
  Color _color;
};

/// What is shown behind the hero, see showEntrance().
void addBackdrop(Node& entrance, int style, Size screen, Color paper, float side) {
  if (style == 2) {
    Node& strip = entrance.make<TornStrip>(paper);
    // Wide enough to hide both ends although the strip's centre is 150 pixels off the middle. On a
    // screen of 1280 pixels it reaches 960 to each side, and the farther edge is 790 away.
    strip.setSize({screen.width * 1.5f, 250}).setScale({1, 0}).setRotation(side * 4);
    // Folds up after 0.7 seconds, just before the hero leaves at 0.78.
    strip.run(sequence({scaleTo(0.2f, 1).eased(Ease::outBack), delay(0.5f), scaleTo(0.14f, {1, 0})}));
  } else if (style == 3) {
    Node& beam = entrance.make<Beam>(paper);
    beam.setSize({300, screen.height + 80}).setPosition(0, 40).setScale({0, 1});
    beam.run(scaleTo(0.22f, 1).eased(Ease::outBack));
  } else {
    Burst& burst = entrance.make<Burst>();
    burst.setPaper(paper);
    burst.setSize({400, 330}).setScale(0.4f).setRotation(-12).setPosition(0, 20);
    burst.run(together({scaleTo(0.3f, 1).eased(Ease::outBack), rotateTo(0.3f, 0).eased(Ease::outBack)}));
  }
}

}  // namespace

// The layer owns the scraps and the total damage as its children; the pointers are mere shortcuts
// to them.
BattleScreenEffectLayer::BattleScreenEffectLayer(std::shared_ptr<const Tempo> tempo)
    : _tempo(std::move(tempo)), _scraps(&make<PaperScraps>()), _total(&make<TotalDmgWidget>()) {
  setTouchable(false);
  _scraps->setZ(2);
}

// Effects read the size when they are made. One that is already running keeps its old place.
Node& BattleScreenEffectLayer::setSize(Size size) {
  // The total damage hangs between the teams' bars and the tallest heads.
  _total->setPosition(size.width / 2, size.height - 104);
  return Node::setSize(size);
}

void BattleScreenEffectLayer::keepClear(BattleNumbers& numbers) {
  // Half the width and height of the area around the total damage, which is thus 220 by 56 pixels.
  constexpr Vec2 kSum{110, 28};
  const auto keep = [&](const Node& node, Vec2 half) {
    numbers.keepOff(numbers.areaBetween(toWorld(node.position() - half), toWorld(node.position() + half)));
  };
  keep(*_total, kSum);
  // The ribbon's full width, even if it is still unrolling, but only the height of its text: a shout that touches the
  // edge stays with its hero.
  if (const Node* ribbon = find(kRibbon)) keep(*ribbon, {ribbon->size().width / 2, ribbon->size().height / 3});
}

void BattleScreenEffectLayer::setStill(bool still) {
  // The ribbon on show still calls unrollRibbon() at its end, but that finds no text and stops the
  // chain.
  if (still) _announced.clear();
  // The scraps and the total damage are children as well, so they stop too.
  for (const auto& child : children())
    if (child->name() != kRibbon) child->setPaused(still);
}

void BattleScreenEffectLayer::showEntrance(int style, std::string_view figure, std::string_view skill,
                                           const SkillScraps& scraps, bool left) {
  // The direction from the middle to the hero's own side. It also mirrors the figure: from the
  // left the scale is 1, from the right -1.
  const float side = left ? -1.0f : 1.0f;
  // How far above the middle the figure stands, so that its feet are above the text over the cards.
  constexpr float kUp = 84;
  const Vec2 middle{size().width / 2 + side * (style == 2 ? 150 : 235), size().height / 2 + kUp};
  endAnnouncements();
  Node& entrance = make<Node>();
  entrance.setName(kEntrance).setPosition(middle);
  addBackdrop(entrance, style, size(), scraps.color, side);
  Figure& hero = entrance.make<Figure>(figure, kEntranceScale);
  hero.setScale({-side, 1});
  hero.setTempo(_tempo);
  hero.setPose(style == 3 ? "cast" : "ready");
  hero.setFace("fierce", "shout");
  // Positions within the entrance count from its middle, so the figure is lowered by about half
  // its height to stand centred before the backdrop.
  const Vec2 stand{0, -hero.height() * 0.52f};
  // Starts 460 pixels below its place in the spotlight, otherwise 420 or, with the strip, 760
  // pixels out on its own side.
  hero.setPosition(style == 3 ? stand - Vec2{0, 460} : stand + Vec2{side * (style == 2 ? 760.0f : 420.0f), 0});
  hero.run(qel::moveTo(style == 2 ? 0.2f : 0.26f, stand).eased(Ease::outBack));

  Panel& ribbon = entrance.make<Panel>("ribbon");
  ribbon.setVisible(!skill.empty());
  Label& name = ribbon.make<Label>(skill, Skin::text("heading"));
  // Fits the name, with a least width: a name of 200 pixels gets a ribbon of 290, one of 100 gets
  // 220.
  ribbon.setSize({std::max(220.0f, name.size().width + 90), 54}).setScale({0, 1});
  // With the strip, the name stands opposite the hero. The entrance is 150 pixels off the middle
  // on the hero's side, so 300 back puts the ribbon 150 pixels off on the other.
  ribbon.setPosition(style == 2 ? -side * 300 : 0, style == 2 ? -70 : -100);
  name.setPosition(ribbon.size().width / 2, 29);
  ribbon.run(sequence({delay(0.08f), scaleTo(0.24f, 1).eased(Ease::outBack)}));

  _scraps->burst(middle, 60, scraps, 0, 620);
  // On the strip the hero runs on to the other side, from the spotlight it leaves upwards, and in
  // front of the burst it returns to where it came from.
  const Vec2 away = style == 3 ? Vec2{0, 560} : Vec2{(style == 2 ? -side : side) * 900, 0};
  // Takes 0.96 seconds in all. Backdrop, figure and ribbon are children of the entrance and go
  // with it.
  entrance.run(sequence({delay(0.78f), moveBy(0.18f, away).eased(Ease::inQuad), removeSelf()}));
}

void BattleScreenEffectLayer::endEntrance() {
  Node* entrance = find(kEntrance);
  if (!entrance) return;
  // While it fades, the node must not be found as the current entrance, or a second call would
  // start the fading again and a new entrance could be mistaken for it.
  entrance->setName("");
  // Otherwise the old sequence would go on moving the node while it fades.
  entrance->stopActions();
  entrance->run(sequence({fadeTo(0.12f, 0), removeSelf()}));
}

void BattleScreenEffectLayer::announce(std::string_view text) {
  // A text that still waits is out of date now.
  _announced = text;
  // A ribbon on show fetches the text itself once it has rolled up.
  if (!find(kRibbon)) unrollRibbon();
}

void BattleScreenEffectLayer::endAnnouncements() {
  _announced.clear();
  if (Node* ribbon = find(kRibbon)) ribbon->remove();
}

void BattleScreenEffectLayer::unrollRibbon() {
  // Empties the slot at once, so that a text announced while this ribbon is up can wait there.
  const std::string text = std::exchange(_announced, {});
  if (text.empty()) return;
  Panel& ribbon = make<Panel>("ribbon");
  ribbon.setName(kRibbon);
  Label& label = ribbon.make<Label>(text, Skin::text("heading"));
  ribbon.setSize({std::max(240.0f, label.size().width + 84), 44});
  // Pixels from the lower edge of the screen, below all faces and above the bar that shows when to tap. Only the wall
  // above the stage is higher on higher screens.
  constexpr float kFeet = 238;
  ribbon.setPosition(size().width / 2, kFeet).setScale({0, 1});
  label.setPosition(ribbon.size().width / 2, 24);
  ribbon.run(sequence({scaleTo(0.26f, 1).eased(Ease::outBack), delay(secondsToRead(text)),
                       scaleTo(0.16f, {0, 1}).eased(Ease::inQuad), call([this, &ribbon] {
                         // The old ribbon goes first, so that there is one node of this name at a
                         // time for find().
                         ribbon.remove();
                         unrollRibbon();
                       })}));
}

void BattleScreenEffectLayer::shout(std::string_view text, float seconds, float aside) {
  // Removes the ribbon, because nobody reads two texts at once.
  endAnnouncements();
  Node& node = make<Node>();
  node.setPosition(size().width / 2 + aside, size().height / 2 + 60);
  Label& label = node.make<Label>(text, TextStyle{.font = Font::Title,
                                                  .size = 44,
                                                  .color = Color::hex(0xFFF8EE),
                                                  .outlineWidth = 6,
                                                  .outline = Color::hex(0x7A1B35)});
  Node& burst = node.make<Burst>();
  // Made after the label, so it needs a lower depth to lie behind the text.
  burst.setSize({label.size().width + 200, 190}).setZ(-1).setRotation(-12);
  node.setScale(0.4f);
  burst.run(rotateTo(0.3f, 0).eased(Ease::outBack));
  node.run(sequence({scaleTo(0.24f, 1).eased(Ease::outBack), delay(seconds),
                     scaleTo(0.16f, {1.1f, 0}).eased(Ease::inQuad), removeSelf()}));
}

void BattleScreenEffectLayer::celebrate(std::string_view text) {
  Node& rain = make<Confetti>(70);
  // Starts one screen height too high, with its centre at 1.5 heights, and sinks by one height
  // until it covers the screen.
  rain.setSize(size()).setPosition(size().width / 2, size().height * 1.5f);
  rain.run(moveBy(1.1f, {0, -size().height}).eased(Ease::outQuad));
  shout(text, 1.5f);
}

// Both points are in world coordinates, so callers in other layers convert theirs first.
void BattleScreenEffectLayer::fly(std::string_view icon, Vec2 from, Vec2 to) {
  Node& thing = make<Sprite>(Pictures::icon(icon, 30));
  const Vec2 start = fromWorld(from), end = fromWorld(to);
  thing.setPosition(start).setScale(0.4f);
  thing.run(scaleTo(0.2f, 1).eased(Ease::outBack));
  // Serves as both control points of the curve. For a level flight of 200 pixels it lies 90 above
  // the middle, and the icon rises to about 67.
  const Vec2 middle = (start + end) * 0.5f + Vec2{0, 90};
  thing.run(sequence({bezierTo(0.5f, middle, middle, end).eased(Ease::inQuad), removeSelf()}));
}

void BattleScreenEffectLayer::flash(Color color, float opacity, float seconds) {
  Node& sheet = make<Flash>(color);
  sheet.setSize(size()).setPosition(size().width / 2, size().height / 2).setOpacity(opacity);
  sheet.run(sequence({fadeOut(seconds), removeSelf()}));
}

}  // namespace qel
