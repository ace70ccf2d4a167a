#include "qel/battle/view/BattleBubbles.h"

#include <algorithm>

#include "common/Utf8.h"
#include "engine/Action.h"
#include "engine/Clip.h"
#include "engine/Skin.h"
#include "engine/widgets/Burst.h"
#include "engine/widgets/Label.h"

namespace qel {

namespace {

// Pixels after which the text of a balloon wraps.
constexpr float kTextWidth = 160;
// Where balloons stand, from the top of the speaker's head (forwards, up): above the head, and beside the mouth.
constexpr Vec2 kAbove{24, 24}, kBeside{60, -44};
// Milliseconds that a frame of a clip lasts.
constexpr double kFrame = 1000 / 24.0;

/// A paper balloon whose tail points at the speaker.
class Balloon : public Node {
 public:
  Balloon(std::string_view text, bool loud) {
    setAnchor({0.5f, 0});
    setTouchable(false);
    Label& label = make<Label>(text, Skin::text("small", Surface::Lit));
    label.setWrapWidth(kTextWidth);
    label.setAlign(Align::Center);
    const Size size{label.size().width + 24, label.size().height + 18};
    if (loud)
      make<Burst>(false)
          .setSize({size.width + 50, size.height + 46})
          .setPosition(size.width / 2, size.height / 2 + 10)
          .setZ(-1);
    setSize(size);
    label.setPosition(size.width / 2, size.height / 2 + 10);
  }

  /// Points the tail at the speaker: down with 0, left with -1, right with 1.
  void point(float side) {
    const float middle = size().width / 2;
    _tail = side == 0 ? Vec2{middle, 1} : Vec2{middle + side * (middle - 1), size().height / 2 - 1};
  }

  void draw(Renderer& renderer, const Transform& world, const Look& look) override {
    PaperBrush brush(renderer, world, look, 9);
    const Rect paper{0, 10, size().width, size().height};
    brush.blur({0, 6, paper.width, paper.height}, 12, 8, Color::hex(0x070318, 140));
    const Transform tail = world * Transform{0.7071f, 0.7071f, -0.7071f, 0.7071f, _tail.x, _tail.y};
    PaperBrush(renderer, tail, look).fill({0, 0, 16, 16}, 2, Color::hex(0xF6D9A4));
    brush.fill({0, 11.3f, paper.width, paper.height}, 12, Color::hex(0xFFFFFF));
    brush.fill(paper, 12, Color::hex(0xFFF6DF), Color::hex(0xF6D9A4));
  }

 private:
  Vec2 _tail;
};

Rect areaOf(const Node& balloon) {
  const Size size = balloon.size();
  return {balloon.position().x - size.width / 2, balloon.position().y, size.width, size.height};
}

}  // namespace

void BattleBubbles::speak(std::string_view role, const record::Speak& speech) {
  if (speech.stmts.empty()) return;
  // Some skills record the same words for each of their hits.
  const auto hasThem = [&](const Line& line) {
    return line.role == role &&
           std::ranges::equal(line.statements, speech.stmts, {}, &record::Statement::text, &record::Statement::text);
  };
  if (std::ranges::any_of(_lines, hasThem)) return;
  Line line;
  line.role = role;
  line.statements = speech.stmts;
  line.loud = speech.style == "boom";
  line.wait = speech.delay;
  _lines.push_back(std::move(line));
}

void BattleBubbles::emote(std::string_view role, const record::Emote& emote) {
  Line line;
  line.role = role;
  line.clip = emote.id;
  line.wait = emote.delay;
  line.left = emote.dur;
  _lines.push_back(std::move(line));
}

/// Shows the next statement; false when all has been said.
bool BattleBubbles::showNext(Line& line) {
  if (!line.clip.empty()) {
    if (line.node) return false;
    Clip& clip = _ground.effects().make<Clip>(line.clip);
    // The clip stays on its last frame until `line.left` is over.
    clip.playOnce();
    clip.setTouchable(false);
    line.node = &clip;
    if (line.left <= 0) line.left = clip.totalFrames() * kFrame;
    return true;
  }
  if (line.node) line.node->remove();
  line.node = nullptr;
  if (line.next == line.statements.size()) return false;
  const record::Statement& statement = line.statements[line.next++];
  const std::string words = _text(statement.text);
  // A balloon stays at least for as long as it takes to read, however short the script wants it.
  constexpr double kLook = 2500, kLetter = 70;
  line.left = std::max(statement.dur, kLook + kLetter * static_cast<double>(utf8Length(words)));
  line.node = &_ground.effects().make<Balloon>(words, line.loud);
  // Balloons cover numbers, because those vanish in a moment anyway.
  line.node->setZ(_ground.numbers().z() + 1).setScale(0.3f);
  line.node->run(scaleTo(0.2f, 1).eased(Ease::outBack));
  return true;
}

/// Whether an older balloon covers this one. Balloons move with their speakers, and of two that meet the older one
/// stays.
bool BattleBubbles::isCovered(const Line& line) const {
  const Rect own = areaOf(*line.node);
  for (const Line& other : _lines) {
    if (&other == &line) return false;
    if (!other.node || !other.clip.empty() || !other.node->visible()) continue;
    if (own.meets(areaOf(*other.node))) return true;
  }
  return false;
}

void BattleBubbles::setBeside(const BattleRoleObject& speaker, int side, Node& balloon) const {
  // Pixels of the curtain at each side of the screen, and of the balloon's tail.
  constexpr float kCurtain = 44, kTail = 10;
  const Node& ground = _ground.effects();
  const Size size = balloon.size();
  const float forward = speaker.isLeft() ? 1.0f : -1.0f, way = forward * static_cast<float>(side);
  const Vec2 away = side == 0 ? Vec2{forward * kAbove.x, kAbove.y}
                              : Vec2{way * (kBeside.x + size.width / 2), kBeside.y - kTail - size.height / 2};
  const Vec2 at = speaker.head() + away;
  // Keeps the balloon inside the screen, even if the speaker is still on the way in, and below the signs of the hud.
  const Rect screen = _ground.worldBounds();
  const float left = ground.fromWorld({screen.x + kCurtain, 0}).x + size.width / 2;
  const float right = ground.fromWorld({screen.right() - kCurtain, 0}).x - size.width / 2;
  const float ceiling =
      _ceiling ? std::min(BattleNumbers::kCeiling, ground.fromWorld({0, *_ceiling}).y) : BattleNumbers::kCeiling;
  balloon.setPosition(std::min(std::max(at.x, left), right), std::min(at.y, ceiling - kTail - size.height));
  static_cast<Balloon&>(balloon).point(-way);
}

/// The side on which the balloon hides the least of faces and health bars. It leaves its former side only if that frees
/// a tenth of its area, because fighters often just run past.
int BattleBubbles::findSide(const BattleRoleObject& speaker, std::optional<int> before, Node& balloon) const {
  const auto cost = [&](int side) {
    setBeside(speaker, side, balloon);
    const Rect own = areaOf(balloon);
    float all = side == before ? 0 : own.squarePixels() / 10;
    for (const auto& role : _ground.roles())
      if (role->isLive()) all += own.overlap(role->faceArea()).squarePixels();
    return all;
  };
  return std::ranges::min({0, 1, -1}, {}, cost);
}

void BattleBubbles::place(Line& line) {
  const BattleRoleObject* role = _ground.role(line.role);
  if (!role || !line.node) return;
  if (!line.clip.empty()) {
    line.node->setPosition(role->head() + Vec2{role->isLeft() ? kAbove.x : -kAbove.x, kAbove.y});
    return;
  }
  line.side = findSide(*role, line.side, *line.node);
  setBeside(*role, *line.side, *line.node);
  line.node->setVisible(!_isHidden && !isCovered(line));
  if (line.node->visible()) _ground.numbers().giveWay(areaOf(*line.node));
}

bool BattleBubbles::advance(Line& line, double milliseconds, std::set<std::string>& speaking) {
  if (!_ground.role(line.role)) return false;
  const bool waits = line.node && !line.node->visible();
  if (!waits) (line.wait > 0 ? line.wait : line.left) -= milliseconds;
  if (line.wait > 0) return true;
  if (!line.node && line.clip.empty() && !speaking.insert(line.role).second) return true;
  return (line.node && line.left > 0) || isKept(line) || showNext(line);
}

/// Whether a speech's last balloon stays beyond its time, see keepLast(). That of a fighter who has run off doesn't.
bool BattleBubbles::isKept(const Line& line) const {
  const auto stands = [](const Line& other) { return other.node && other.node->visible(); };
  return _keepsLast && line.clip.empty() && line.next == line.statements.size() && _ground.role(line.role)->isLive() &&
         std::ranges::all_of(_lines, stands);
}

void BattleBubbles::advance(double milliseconds) {
  std::set<std::string> speaking;
  for (const Line& line : _lines)
    if (line.node && line.clip.empty()) speaking.insert(line.role);
  for (Line& line : _lines) {
    line.isOver = !advance(line, milliseconds, speaking);
    if (line.isOver && line.node) line.node->remove();
  }
  std::erase_if(_lines, [](const Line& line) { return line.isOver; });
  for (Line& line : _lines) place(line);
}

void BattleBubbles::removeOf(std::string_view role) {
  std::erase_if(_lines, [&](const Line& line) {
    if (line.role != role) return false;
    if (line.node) line.node->remove();
    return true;
  });
}

void BattleBubbles::dropWaiting(std::string_view role) {
  std::erase_if(_lines, [&](const Line& line) { return line.role == role && line.wait > 0; });
}

void BattleBubbles::clear() {
  for (const Line& line : _lines)
    if (line.node) line.node->remove();
  _lines.clear();
}

}  // namespace qel
