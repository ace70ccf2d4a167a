#include "engine/Backdrop.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "common/Number.h"
#include "engine/Design.h"
#include "engine/LayoutRules.h"
#include "engine/Pictures.h"
#include "engine/Renderer.h"
#include "engine/Stage.h"
#include "engine/Texture.h"
#include "engine/art/Art.h"
#include "engine/art/Scenery.h"

namespace qel {

namespace {

constexpr float kFoldHeight = 720;

/// What differs between the kinds of screens. Heights count downwards from the top of the designed screen.
struct Setting {
  const char* name;
  struct Curtain {
    // How far the innermost fold reaches in.
    float edge;
    // How much less each further fold reaches in
    float fold;
    // Where the innermost fold ends
    float hem;
    // How much lower each further fold hangs
    float step;
    // The height of the scallops along the top; 0 for none
    float valance;
  } curtain;
  // Where the front edge of the stage lies; 0 for none
  float front;
  struct Lantern {
    // Where the thread ends; x counts from the middle.
    float x, y;
    bool large;
    // Where the thread begins
    float thread;
  };
  std::vector<Lantern> lanterns;
  // How far the middle of the scenery lies to the right of the screen's middle
  float middle = 0;
  struct Podium {
    // Where the podium stands, and its scale; a size of 0 for none
    float y = 0, size = 0;
  } podium;
};

const Setting& settingOf(Backdrop::View view) {
  static const std::array<Setting, 5> kSettings = {{
      {"battle",
       {38, 22, 458, 34, 0},
       508,
       {{-387, 84, false, 84}, {-181, 76, false, 76}, {180, 76, false, 76}, {386, 84, false, 84}}},
      {"home",
       {256, 43.7f, 438, 24, 108},
       566,
       {{-264, 155, true, 90}, {-206, 112, false, 90}, {206, 112, false, 90}, {264, 155, true, 90}},
       0,
       {447, 1}},
      {"dialogue",
       {54, 29, 700, 20, 47},
       566,
       {{-418, 110, true, 30}, {-318, 80, false, 30}, {318, 80, false, 30}, {418, 110, true, 30}}},
      {"map", {34, 20, 628, 20, 0}, 0, {}},
      {"hero",
       {64, 20, 608, 22, 60},
       0,
       {{-209, 154, true, 40}, {-150, 94, false, 40}, {158, 94, false, 40}, {220, 154, true, 40}},
       -242,
       {540, 1.2f}},
  }};
  return kSettings[static_cast<std::size_t>(view)];
}

std::string pictureOf(std::string_view place, Backdrop::View view) {
  return "place:" + std::string(place) + "/" + settingOf(view).name;
}

void fillArea(Renderer& renderer, const Rect& area, Color top, Color foot, const Transform& world, const Look& look) {
  const Vertex corners[4] = {{{area.x, area.y}, {}, foot},
                             {{area.right(), area.y}, {}, foot},
                             {{area.right(), area.top()}, {}, top},
                             {{area.x, area.top()}, {}, top}};
  constexpr std::uint16_t kTwoTriangles[6] = {0, 1, 2, 0, 2, 3};
  renderer.mesh(nullptr, corners, kTwoTriangles, world, look);
}

Look faded(const Look& look, float opacity) {
  Look thinner = look;
  thinner.colors.mults.w *= opacity;
  return thinner;
}

/// Draws a paper moth that flies round a lantern. `which` is the moth's number, from which its way and its speed
/// follow.
void drawMoth(Renderer& renderer, int which, float time, const Transform& lantern, const Look& look) {
  const float own = static_cast<float>(which), way = time * (0.7f + 0.13f * own) + own * 2.1f;
  const Vec2 at{(36 + 9 * std::sin(way * 0.6f)) * std::cos(way), -18 + 30 * std::sin(way * 1.3f + own)};
  // How far the wings are open
  const float open = 0.25f + 0.75f * std::abs(std::sin(time * 9 + own));
  const float turn = 0.5f * std::sin(way * 2), c = std::cos(turn), s = std::sin(turn);
  constexpr Vec2 kWing[] = {{0, 2.5f}, {7, 6}, {6, -1}, {3, -5}, {0, -2.5f}};
  constexpr Color kLight = Color::hex(0xFFF1D2), kShade = Color::hex(0xE3B184);
  std::array<Vertex, 10> corners;
  std::array<std::uint16_t, 18> indexes;
  for (std::uint16_t side = 0; side < 2; ++side) {
    for (std::uint16_t i = 0; i < 5; ++i)
      corners[side * 5u + i] = {
          {(side ? -open : open) * kWing[i].x, kWing[i].y}, {}, i == 1 || i == 2 ? kLight : kShade};
    for (std::uint16_t i = 0; i < 3; ++i)
      for (std::uint16_t k = 0; k < 3; ++k)
        indexes[side * 9u + i * 3u + k] = static_cast<std::uint16_t>(side * 5 + (k == 0 ? 0 : i + k));
  }
  renderer.mesh(nullptr, corners, indexes, lantern * Transform{c, s, -s, c, at.x, at.y}, look);
}

}  // namespace

struct Backdrop::Paintings {
  Picture scenery;
  // The area that the scenery covers, from the middle of its horizon, y downwards.
  Rect area;
  Color floorFoot;
  Picture glow, lanterns[2], string, podium;
};

/// Curtains, scallops and the front edge of the stage, drawn before everything that plays on it.
class Backdrop::Front : public Node {
 public:
  explicit Front(View view) : _view(view) {
    setAnchor({0, 0});
    _fold = Pictures::bake("theatre/fold", {art::kFoldWidth + art::kFoldShadow, kFoldHeight},
                           [](float scale) { return art::paintFold(kFoldHeight, scale); });
    if (const float height = settingOf(view).curtain.valance; height > 0) {
      _scallop = Pictures::bake("theatre/scallop" + std::to_string(height), {art::kScallopWidth, height + 12},
                                [height](float scale) { return art::paintScallop(height, scale); });
    }
  }

  bool hits(Vec2) const override { return false; }
  std::unique_ptr<Node> clone() const override {
    auto copy = std::make_unique<Front>(_view);
    copyTo(*copy);
    return copy;
  }

  void draw(Renderer& renderer, const Transform& world, const Look& look) override {
    const Setting& setting = settingOf(_view);
    const float width = parent()->size().width;
    const float top = parent()->size().height;
    // The top of the designed screen, which lies in the middle of a higher one.
    const float screenTop = top / 2 + kDesign.height / 2;

    // On high screens the front edge can be seen below the floor even in views that have none.
    const float edge = screenTop - (setting.front > 0 ? setting.front : kDesign.height);
    if (edge > 0) {
      fillArea(renderer, {0, edge, width, 14}, Color::hex(0xFF9F4A, 0), Color::hex(0xFF9F4A, 90), world, look);
      fillArea(renderer, {0, 0, width, edge}, Color::hex(0x3B1F5C), Color::hex(0x170F40), world, look);
      fillArea(renderer, {0, edge - 1, width, 2.4f}, Color::hex(0xFFB56A), Color::hex(0xFFB56A), world, look);
    }
    const Setting::Curtain& curtain = setting.curtain;
    const Transform mirrored = world * Transform{-1, 0, 0, 1, width, 0};
    float hem = curtain.hem;
    // The further a fold is from the stage, the darker it is.
    Look shade = look;
    for (float edge = curtain.edge; edge > 0; edge -= curtain.fold, hem += curtain.step) {
      const float foot = screenTop - hem;
      const Rect area{edge - art::kFoldWidth, foot, art::kFoldWidth + art::kFoldShadow,
                      std::max(kFoldHeight, top - foot + 20)};
      renderer.picture(_fold, area, world, shade);
      if (_view != View::Hero) renderer.picture(_fold, area, mirrored, shade);
      for (float* channel : {&shade.colors.mults.x, &shade.colors.mults.y, &shade.colors.mults.z}) *channel *= 0.95f;
    }
    const float left = width / 2 - art::kScallopWidth * (std::ceil(width / 2 / art::kScallopWidth - 0.5f) + 0.5f);
    for (float x = left; curtain.valance > 0 && x < width; x += art::kScallopWidth) {
      renderer.picture(_scallop, {x, top - curtain.valance - 12, art::kScallopWidth, curtain.valance + 12}, world,
                       look);
    }
    renderer.backdropEnds();
  }

 private:
  View _view;
  Picture _fold, _scallop;
};

Backdrop::Backdrop(std::string_view name, View view) : _scenery(name), _view(view) {
  const Setting& setting = settingOf(view);
  const art::Scenery scenery(name, setting.name);
  auto paintings = std::make_unique<Paintings>();
  paintings->scenery = Pictures::get(pictureOf(name, view));
  paintings->area = scenery.area();
  paintings->floorFoot = scenery.floorFoot();
  if (!setting.lanterns.empty()) {
    for (const bool large : {false, true}) {
      paintings->lanterns[large] =
          Pictures::bake(large ? "theatre/lantern large" : "theatre/lantern", art::kLanternSize,
                         [large](float scale) { return art::paintLantern(large, scale); });
    }
    paintings->glow = Pictures::bake("theatre/glow", {128, 128}, 0.5f, [] {
      Canvas canvas({0, 0, 128, 128}, 0.5f);
      canvas.glow({64, 64}, 64, 64, Color::hex(0xFFB55A));
      return canvas.take();
    });
  }
  if (view == View::Battle) {
    // One half of the string across the stage, from the curtain up to the middle.
    paintings->string = Pictures::bake("theatre/string", {540, 64}, [](float scale) {
      Canvas canvas({0, 0, 540, 64}, scale);
      std::vector<Vec2> thread;
      for (int i = 0; i <= 40; ++i) {
        const float t = static_cast<float>(i) / 40;
        thread.push_back({540 * t, 28 - 26 * t + 120 * t * (1 - t)});
      }
      canvas.line(thread, 1.5f, Color::hex(0xE0A670, 200));
      return canvas.take();
    });
  }
  if (setting.podium.size > 0) paintings->podium = Pictures::bake("theatre/podium", art::kPodiumSize, art::paintPodium);
  _paintings = std::move(paintings);
  setSize(kDesign);
  add(std::make_unique<Front>(view), kBeforeCurtain - 1);
  needUpdates(true);
}

Backdrop::~Backdrop() = default;

Backdrop& Backdrop::replaceBy(std::string_view name) {
  auto changed = std::make_unique<Backdrop>(name, _view);
  changed->setName(this->name()).setTouchable(touchable());
  changed->setLayoutRules(layoutRules() ? std::make_shared<LayoutRules>(*layoutRules()) : nullptr);
  changed->setAnchor(anchor()).setPosition(position()).setSize(size());
  changed->setSizedByCode(isSizedByCode());
  Node& around = *parent();
  remove();
  return static_cast<Backdrop&>(around.add(std::move(changed), -1));
}

void Backdrop::prepare(const Stage& stage, std::string_view name, View view) {
  if (stage.isWatched()) Pictures::prepare(pictureOf(name, view));
}

void Backdrop::onEnter() { prepare(*stage(), _scenery, _view); }

Vec2 Backdrop::screenTop() const {
  return {size().width / 2 + settingOf(_view).middle, size().height / 2 + kDesign.height / 2};
}

float Backdrop::horizon() const { return screenTop().y - art::Scenery::standpoint(settingOf(_view).name).horizon; }

std::vector<Vec2> Backdrop::pointsOf(std::string_view map) {
  std::vector<Vec2> points;
  const Value& maps = art::data("places")["maps"];
  const Value& way = maps[maps[map].has("way") ? maps[map]["way"].view() : map];
  for (const Value& point : way["points"].items()) points.push_back({art::number(point, 0), -art::number(point, 1)});
  return points;
}

Vec2 Backdrop::podium() const {
  const Setting::Podium& podium = settingOf(_view).podium;
  const Vec2 top = screenTop();
  return {top.x, top.y - podium.y - 5 * podium.size};
}

Node& Backdrop::setSize(Size size) {
  const Vec2 before = podium();
  Node::setSize(size);
  const Vec2 moved = podium() - before;
  if (settingOf(_view).podium.size <= 0 || moved == Vec2{}) return *this;
  for (const auto& child : children())
    if (child->z() < kBeforeCurtain - 1 && !child->layoutRules()) child->setPosition(child->position() + moved);
  return *this;
}

Size Backdrop::naturalSize(float) { return kDesign; }

std::unique_ptr<Node> Backdrop::clone() const {
  auto copy = std::make_unique<Backdrop>(_scenery, _view);
  // copyTo() brings copies of all children, so those made by the constructor have to go.
  copy->removeChildren();
  copyTo(*copy);
  return copy;
}

void Backdrop::update(float seconds) { _time = std::fmod(_time + seconds, 4800.0f); }

/// The time for which lanterns and moths are drawn. It changes only with every second frame, because a frame in which
/// nothing moves costs nothing where there is no graphics card.
float Backdrop::shownTime() const {
  // Pictures a second
  constexpr float kPictures = 15;
  return static_cast<float>(floorFixed(_time * kPictures)) / kPictures;
}

void Backdrop::draw(Renderer& renderer, const Transform& world, const Look& look) {
  renderer.pushClip({0, 0, size().width, size().height}, world);
  drawScenery(renderer, world, look);
  if (_paintings->podium) drawPodium(renderer, world, look);
  if (_paintings->string) drawString(renderer, world, look);
  for (std::size_t i = 0; i < settingOf(_view).lanterns.size(); ++i) drawLantern(i, renderer, world, look);
  renderer.popClip();
}

void Backdrop::drawScenery(Renderer& renderer, const Transform& world, const Look& look) const {
  const Rect& area = _paintings->area;
  const Vec2 top = screenTop();
  const float left = top.x + area.x, above = size().height - top.y;
  if (size().height > kDesign.height) {
    fillArea(renderer, {0, 0, size().width, above}, _paintings->floorFoot, _paintings->floorFoot, world, look);
    // Walls go on above the painting as they end in it.
    Picture edge = _paintings->scenery;
    edge.area.height = 1;
    renderer.picture(edge, {left, top.y, area.width, above}, world, look);
  }
  renderer.picture(_paintings->scenery, {left, horizon() - area.top(), area.width, area.height}, world, look);
}

void Backdrop::drawPodium(Renderer& renderer, const Transform& world, const Look& look) const {
  const auto [fromTop, size] = settingOf(_view).podium;
  const Vec2 middle = screenTop() - Vec2{0, fromTop};
  const Size podium{art::kPodiumSize.width * size, art::kPodiumSize.height * size};
  renderer.picture(_paintings->podium,
                   {middle.x - podium.width / 2, middle.y + 52 * size - podium.height, podium.width, podium.height},
                   world, look);
  // A light runs along the podium's bulbs.
  for (int i = 0; i < art::kPodiumBulbs; ++i) {
    const float share = std::max(0.0f, std::cos(shownTime() * 1.5f - static_cast<float>(i) * 0.7f));
    const Vec2 bulb = art::podiumBulb(i) * size, at{middle.x + bulb.x, middle.y - bulb.y};
    const float reach = 26 * size * (0.8f + 0.4f * share);
    renderer.picture(_paintings->glow, {at.x - reach, at.y - reach, 2 * reach, 2 * reach}, world,
                     faded(look, 0.75f * share));
  }
}

void Backdrop::drawString(Renderer& renderer, const Transform& world, const Look& look) const {
  const Vec2 top = screenTop();
  for (const float side : {1.0f, -1.0f})
    renderer.picture(_paintings->string, {-top.x + 30, top.y - 38 - 64, top.x - 30, 64},
                     world * Transform{side, 0, 0, 1, top.x, 0}, look);
}

void Backdrop::drawLantern(std::size_t which, Renderer& renderer, const Transform& world, const Look& look) const {
  const Setting& setting = settingOf(_view);
  const Setting::Lantern& lantern = setting.lanterns[which];
  const Vec2 screen = screenTop();
  const float phase = shownTime() / 2.4f * 2 * std::numbers::pi_v<float> + static_cast<float>(which) * 1.7f;
  const float swing = std::sin(phase) * 2 / 180 * std::numbers::pi_v<float>;
  const float c = std::cos(swing), s = std::sin(swing);
  const float top = (setting.curtain.valance > 0 ? size().height : screen.y) - lantern.thread;
  const Transform hanging = world * Transform{c, s, -s, c, screen.x + lantern.x, top};
  const float drop = top - (screen.y - lantern.y), size = lantern.large ? 1.0f : 0.75f;
  if (drop > 0)
    fillArea(renderer, {-0.6f, -drop, 1.2f, drop}, Color::hex(0xE0A670, 190), Color::hex(0xE0A670, 190), hanging, look);
  const float reach = 112 * size;
  renderer.picture(_paintings->glow, {-reach / 2, -drop - 21 * size - reach / 2, reach, reach}, hanging,
                   faded(look, 0.62f + 0.035f * std::sin(phase * 2)));
  renderer.picture(_paintings->lanterns[lantern.large],
                   {-art::kLanternSize.width / 2, -drop + 6 - art::kLanternSize.height, art::kLanternSize.width,
                    art::kLanternSize.height},
                   hanging, look);
  if (lantern.large)
    drawMoth(renderer, static_cast<int>(which), shownTime(), hanging * Transform{1, 0, 0, 1, 0, -drop}, look);
}

}  // namespace qel
