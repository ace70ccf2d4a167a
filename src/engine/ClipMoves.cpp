/*
 * Works out how a paper of a clip is shifted at a given frame. read() takes either a text, whose
 * ready-made movements it looks up in a table, or a map, whose entries become tracks of frames and
 * values. at() first combines the movements into one shift, and then lets the tracks overwrite the
 * members they are written for. It keeps nothing between calls, so frames may be asked for in any
 * order.
 */
#include "engine/ClipMoves.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <string>

#include "engine/Action.h"

namespace qel {

namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

/// When a ready-made movement acts: as a paper comes, as it goes, always, or only within its frames.
enum class Time : std::uint8_t { Enters, Leaves, Lasts, Within };

/// A ready-made movement. `share` runs from 0 to 1 over its frames, `seconds` counts from its beginning.
struct ReadyMovement {
  std::string_view name;
  Time time;
  // The length and strength that the movement has unless the clip's data says otherwise.
  float frames;
  // What it measures depends on the movement: a distance for "drop", degrees for "swing", a share
  // of the size for "pulse". It is 0 where the movement doesn't use it.
  float amount;
  PaperShift (*shiftAt)(float share, float seconds, float amount);
};

/// The angle of a paper that came down on its threads `seconds` ago. It still swings, less and less.
float swingAfterDrop(float seconds, float degrees) {
  // One swing takes 0.4 seconds. By then the factor has sunk to exp(-2), about 0.14, so 3 degrees
  // have become 0.4.
  return degrees * std::cos(seconds * kTurn / 0.4f) * std::exp(-seconds * 5);
}

// clang-format off: one movement a line
constexpr ReadyMovement kReadyMovements[] = {
    // Movements that bring a paper in
    {"drop", Time::Enters, 8, 60,
     [](float t, float s, float a) {
       // The swing counts seconds and not the share, so it dies away even after the movement's
       // last frame, when at() holds the share at 1.
       return PaperShift{{0, a * (1 - Ease::outBack(t))}, {1, 1}, swingAfterDrop(s, 3)};
     }},
    {"rise", Time::Enters, 8, 60,
     [](float t, float, float a) {
       return PaperShift{{0, -a * (1 - Ease::outBack(t))}};
     }},
    {"left", Time::Enters, 8, 300,
     [](float t, float, float a) {
       return PaperShift{{-a * (1 - Ease::outCubic(t)), 0}};
     }},
    {"right", Time::Enters, 8, 300,
     [](float t, float, float a) {
       return PaperShift{{a * (1 - Ease::outCubic(t)), 0}};
     }},
    {"pop", Time::Enters, 5, -8,
     [](float t, float, float a) {
       const float k = Ease::outBack(t);
       return PaperShift{{}, {k, k}, a * (1 - t)};
     }},
    {"burst", Time::Enters, 7, 12,
     [](float t, float, float a) {
       const float k = 0.6f + 0.4f * Ease::outBack(t);
       return PaperShift{{}, {k, k}, a * (1 - Ease::outCubic(t))};
     }},
    {"unfold", Time::Enters, 6, 0,
     [](float t, float, float) {
       return PaperShift{{}, {Ease::outBack(t), 1}};
     }},
    {"show", Time::Enters, 0, 0, [](float, float, float) { return PaperShift{}; }},
    // Movements that take a paper away
    {"pull", Time::Leaves, 5, 80,
     [](float t, float, float a) {
       return PaperShift{{0, a * Ease::inQuad(t)}, {1, 1}, 2 * t};
     }},
    {"fall", Time::Leaves, 8, 120,
     [](float t, float, float a) {
       return PaperShift{{0, -a * Ease::inQuad(t)}, {1, 1}, 14 * t};
     }},
    {"shrink", Time::Leaves, 5, 0,
     [](float t, float, float) {
       // inBack first dips below 0, so the paper grows a little before it shrinks.
       const float k = 1 - Ease::inBack(t);
       return PaperShift{{}, {k, k}};
     }},
    {"fold", Time::Leaves, 5, 0,
     [](float t, float, float) {
       return PaperShift{{}, {1 - Ease::inQuad(t), 1}};
     }},
    {"toLeft", Time::Leaves, 7, 300,
     [](float t, float, float a) {
       return PaperShift{{-a * Ease::inCubic(t), 0}};
     }},
    {"toRight", Time::Leaves, 7, 300,
     [](float t, float, float a) {
       return PaperShift{{a * Ease::inCubic(t), 0}};
     }},
    {"hide", Time::Leaves, 0, 0, [](float, float, float) { return PaperShift{}; }},
    // Movements that never end
    {"swing", Time::Lasts, 0, 2,
     [](float, float s, float a) {
       // One swing takes 2.4 seconds: with an amount of 2 the paper stands at 2 degrees after 0.6
       // seconds and at -2 after 1.8.
       return PaperShift{{}, {1, 1}, a * std::sin(s * kTurn / 2.4f)};
     }},
    {"spin", Time::Lasts, 0, 30,
     [](float, float s, float a) {
       // The amount is degrees a second; 30 makes a whole turn in 12 seconds.
       return PaperShift{{}, {1, 1}, a * s};
     }},
    {"float", Time::Lasts, 0, 5,
     [](float, float s, float a) {
       return PaperShift{{0, a * std::sin(s * kTurn / 2.4f)}};
     }},
    {"pulse", Time::Lasts, 0, 0.05f,
     [](float, float s, float a) {
       const float k = 1 + a * std::sin(s * kTurn / 1.2f);
       return PaperShift{{}, {k, k}};
     }},
    {"glow", Time::Lasts, 0, 0.2f,
     [](float, float s, float a) {
       // Begins at full opacity and sinks to 1 - a in half of 1.6 seconds: with 0.2 it is 0.8
       // after 0.8 seconds.
       return PaperShift{{}, {1, 1}, 0, 1 - a * (0.5f - 0.5f * std::cos(s * kTurn / 1.6f))};
     }},
    // Movements that last for a moment
    {"hop", Time::Within, 8, 36,
     [](float t, float, float a) {
       // Half a wave is 0 at both ends, so the paper doesn't jump when at() begins or ceases to
       // apply the movement.
       return PaperShift{{0, a * std::sin(t * kTurn / 2)}};
     }},
    {"shake", Time::Within, 5, 4,
     [](float t, float, float a) {
       return PaperShift{{a * std::sin(t * kTurn * 3), 0}};
     }},
    {"squash", Time::Within, 6, 0.12f,
     [](float t, float, float a) {
       const float k = a * std::sin(t * kTurn / 2);
       return PaperShift{{}, {1 + k, 1 - k}};
     }},
    {"turn", Time::Within, 8, 360,
     [](float t, float, float a) {
       // Once its frames are over the movement adds nothing, so only whole turns end without a
       // jump; an amount of 90 would spring back to 0.
       return PaperShift{{}, {1, 1}, a * Ease::inOutQuad(t)};
     }},
    {"flip", Time::Within, 6, 0,
     [](float t, float, float) {
       // The paper is narrowest halfway, at t = 0.5. The absolute value keeps it from being
       // mirrored in the second half.
       return PaperShift{{}, {std::abs(std::cos(t * kTurn / 2)), 1}};
     }},
};
// clang-format on

/// Cuts the next word off the front of the text. Empty at the end of the text.
std::string_view nextWord(std::string_view& text, std::string_view separators) {
  // At the end of the text the searches give npos, which min() turns into the size. The text then
  // becomes empty, which ends the loop in readMoves().
  const std::size_t from = std::min(text.find_first_not_of(separators), text.size());
  const std::size_t to = std::min(text.find_first_of(separators, from), text.size());
  const std::string_view word = text.substr(from, to - from);
  text.remove_prefix(to);
  return word;
}

// The copy ends with a zero byte, as strtof needs. A word that is no number gives 0.
float toNumber(std::string_view word) { return std::strtof(std::string(word).c_str(), nullptr); }

/// The names under which clip data sets members of PaperShift frame by frame. "scale" sets both directions.
struct TrackTarget {
  std::string_view name;
  // Either `value` is set, or `pair` and `axis` together; at() chooses by whether `value` is null.
  float PaperShift::*value = nullptr;
  Vec2 PaperShift::*pair = nullptr;
  float Vec2::*axis = nullptr;
};
constexpr TrackTarget kTrackTargets[] = {
    {"x", nullptr, &PaperShift::offset, &Vec2::x},
    {"y", nullptr, &PaperShift::offset, &Vec2::y},
    {"scaleX", nullptr, &PaperShift::scale, &Vec2::x},
    {"scaleY", nullptr, &PaperShift::scale, &Vec2::y},
    {"scale", nullptr, &PaperShift::scale, &Vec2::x},
    {"scale", nullptr, &PaperShift::scale, &Vec2::y},
    {"turn", &PaperShift::turn},
    {"opacity", &PaperShift::opacity},
    {"percent", &PaperShift::percent},
};

}  // namespace

// What can't be understood is skipped and the rest still read. `error` is touched only then, and a
// later message replaces an earlier one.
ClipMoves ClipMoves::read(const Value& written, float frames, std::string& error) {
  ClipMoves moves;
  if (written.isText())
    moves.readMoves(written.view(), frames, error);
  else
    moves.readTracks(written, error);
  return moves;
}

// Each piece between semicolons is a name, then a range, then an amount. The amount can be given
// only after a range: "drop 3 80" runs from frame 3 to 11 with an amount of 80.
void ClipMoves::readMoves(std::string_view text, float frames, std::string& error) {
  while (!text.empty()) {
    std::string_view one = nextWord(text, ";");
    const std::string_view name = nextWord(one, " ");
    if (name.empty()) continue;
    const auto* const movement = std::find_if(std::begin(kReadyMovements), std::end(kReadyMovements),
                                              [&](const ReadyMovement& s) { return s.name == name; });
    if (movement == std::end(kReadyMovements)) {
      error = "unknown movement " + std::string(name);
      continue;
    }
    Move move{movement->shiftAt, 1, 1 + movement->frames, movement->amount};
    move.outside = movement->time == Time::Enters   ? Move::Outside::HiddenBefore
                   : movement->time == Time::Leaves ? Move::Outside::HiddenAfter
                   : movement->time == Time::Within ? Move::Outside::OnlyWithin
                                                    : Move::Outside::Always;
    // Movements that take a paper away end with the clip: "pull" has 5 frames, so in a clip of 30
    // it runs from 25 to 30.
    if (movement->time == Time::Leaves) {
      move.from = frames - movement->frames;
      move.to = frames;
    }
    // A written range has no effect on these movements, as at() drives them by time and they don't
    // read the share.
    if (movement->time == Time::Lasts) move.to = frames;
    if (const std::string_view range = nextWord(one, " "); !range.empty()) {
      // The search begins behind the first sign, so a minus there belongs to the number: "-3-5"
      // means from -3 to 5.
      const std::size_t dash = range.find('-', 1);
      move.from = toNumber(range.substr(0, dash));
      move.to = dash == range.npos ? move.from + movement->frames : toNumber(range.substr(dash + 1));
    }
    if (const std::string_view amount = nextWord(one, " "); !amount.empty()) move.amount = toNumber(amount);
    _moves.push_back(move);
  }
}

// Each list holds frames and values in turn, as in [1, 0, 11, 50]; an odd one at the end is
// ignored. The frames must rise, because at() looks for the first one behind the current frame and
// nothing is sorted here.
void ClipMoves::readTracks(const Value& tracks, std::string& error) {
  for (const auto& [name, values] : tracks.members()) {
    std::vector<std::pair<float, float>> keys;
    for (std::size_t i = 0; i + 1 < values.size(); i += 2)
      keys.emplace_back(static_cast<float>(values.at(i).number()), static_cast<float>(values.at(i + 1).number()));
    bool known = false;
    // The loop doesn't end at the first match, since "scale" stands in the table twice and needs a
    // track for each direction.
    for (const TrackTarget& target : kTrackTargets) {
      if (target.name != name) continue;
      known = true;
      // A track without keys is left out, because at() reads a key without asking whether there is
      // one.
      if (!keys.empty()) _tracks.push_back({target.value, target.pair, target.axis, keys});
    }
    if (!known) error = "unknown track " + std::string(name);
  }
}

bool ClipMoves::endless() const {
  return std::ranges::any_of(_moves, [](const Move& move) { return move.outside == Move::Outside::Always; });
}

PaperShift ClipMoves::at(float frame, float rate, float time) const {
  PaperShift sum;
  for (const Move& move : _moves) {
    // "show" and "hide" have no frames; the least length keeps the share from being divided by
    // zero.
    const float length = std::max(move.to - move.from, 1e-3f);
    if (move.outside == Move::Outside::OnlyWithin && (frame < move.from || frame > move.to)) continue;
    // A hidden paper stays hidden whatever other movements do, since opacities are multiplied.
    // Only an opacity track can show it again. At frame `to` a leaving paper is already gone, so
    // "hide" works on the clip's last frame.
    if ((move.outside == Move::Outside::HiddenBefore && frame < move.from) ||
        (move.outside == Move::Outside::HiddenAfter && frame >= move.to)) {
      sum.opacity = 0;
      continue;
    }
    // `rate` must not be 0. At 24 frames a second, a movement from frame 1 has run for 0.5 seconds
    // at frame 13.
    const float seconds = move.outside == Move::Outside::Always ? time : std::max(0.0f, frame - move.from) / rate;
    const PaperShift now = move.shiftAt(std::clamp((frame - move.from) / length, 0.0f, 1.0f), seconds, move.amount);
    sum.offset = sum.offset + now.offset;
    sum.scale = {sum.scale.x * now.scale.x, sum.scale.y * now.scale.y};
    sum.turn += now.turn;
    // `percent` isn't combined: no ready-made movement sets it, so it stays at -1 unless a track
    // writes it.
    sum.opacity *= now.opacity;
  }
  for (const Track& track : _tracks) {
    // Before the first key its value holds, and behind the last key the last value.
    const auto next = std::ranges::find_if(track.keys, [&](const auto& key) { return key.first > frame; });
    float value = next == track.keys.begin() ? next->second : std::prev(next)->second;
    if (next != track.keys.begin() && next != track.keys.end()) {
      const auto last = std::prev(next);
      // With keys 0 at frame 1 and 50 at frame 11, frame 6 gives 25. The divisor is above 0 even
      // when two keys share a frame, because `last` is not behind the current frame and `next` is.
      value += (next->second - last->second) * (frame - last->first) / (next->first - last->first);
    }
    (track.value ? sum.*track.value : sum.*track.pair.*track.axis) = value;
  }
  return sum;
}

}  // namespace qel
