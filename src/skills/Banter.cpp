#include <span>

#include "qel/battle/core/skill/SkillKit.h"

// A hero that meets an old rival may say something, and now and then the rival answers. Nothing in the battle changes,
// but the draws count.

namespace qel {
namespace {

struct Line {
  // False for a line of the rival.
  bool own = true;
  // The number in the text's key: EGGS_H001_PASSIVE_2.
  int number = 0;
  // Seconds until the line is spoken.
  int after = 0;
};
constexpr Line me(int number, int after = 1) { return {true, number, after}; }
constexpr Line rival(int number, int after = 6) { return {false, number, after}; }

struct Meeting {
  const char* hero;
  const char* rival;
  std::array<Line, 2> lines;
};
// clang-format off: a line a meeting
constexpr Meeting kMeetings[] = {
    {"H001", "H201", {me(1)}},
    {"H001", "H028", {me(2), rival(3)}},
    {"H001", "H004", {me(4)}},
    {"H002", "H223", {me(1)}},
    {"H002", "H006", {me(2), rival(3)}},
    {"H002", "H008", {me(4)}},
    {"H003", "H222", {me(1)}},
    {"H003", "H019", {me(2)}},
    {"H003", "H017", {me(3)}},
    {"H004", "H061", {me(1)}},
    {"H004", "H026", {me(2)}},
    {"H004", "H017", {me(3)}},
    {"H005", "H017", {rival(1, 1), me(2, 6)}},
    {"H005", "H037", {me(3)}},
    {"H005", "H001", {me(4)}},
    {"H006", "H018", {me(1, 6)}},
    {"H006", "H027", {me(2), rival(3)}},
    {"H006", "H003", {me(4)}},
    {"H007", "H033", {me(1, 6)}},
    {"H007", "H018", {me(2)}},
    {"H007", "H008", {me(3)}},
    {"H008", "H009", {me(1), rival(2)}},
    {"H008", "H007", {me(3)}},
    {"H008", "H002", {me(4)}},
    {"H009", "H038", {me(1)}},
    {"H009", "H007", {me(2)}},
    {"H009", "H008", {me(3)}},
    {"H009", "H003", {me(4)}},
    {"H010", "H057", {me(1)}},
    {"H010", "H031", {me(2), rival(3)}},
    {"H010", "H011", {me(4)}},
    {"H011", "H012", {me(1)}},
    {"H011", "H042", {me(2)}},
    {"H011", "H031", {me(3)}},
    {"H011", "H002", {me(4)}},
    {"H013", "H014", {me(1), rival(2)}},
    {"H013", "H017", {me(3), rival(4)}},
    {"H013", "H001", {me(5)}},
    {"H013", "H051", {me(6)}},
    {"H014", "H013", {me(1)}},
    {"H014", "H034", {me(2), rival(3)}},
    {"H014", "H005", {me(4), rival(5)}},
    {"H015", "H049", {me(1)}},
    {"H015", "H035", {me(2)}},
    {"H015", "H014", {me(3)}},
    {"H016", "H051", {me(1)}},
    {"H016", "H028", {me(2), rival(3)}},
    {"H016", "H017", {rival(4, 1), me(5, 6)}},
    {"H017", "H005", {me(1)}},
    {"H017", "H006", {me(2)}},
    {"H017", "H044", {me(3)}},
    {"H018", "H007", {me(1)}},
    {"H018", "H061", {me(2)}},
    {"H018", "H015", {me(3)}},
    {"H019", "H003", {me(5)}},
    {"H019", "H020", {me(1), rival(2)}},
    {"H019", "H036", {rival(3, 1), me(4, 6)}},
    {"H020", "H019", {me(1)}},
    {"H020", "H013", {me(2)}},
    {"H020", "H021", {me(3)}},
    {"H020", "H003", {me(4), me(5, 6)}},
    {"H021", "H020", {me(1)}},
    {"H021", "H025", {me(2)}},
    {"H021", "H019", {me(3)}},
    {"H025", "H061", {me(1), rival(2)}},
    {"H025", "H055", {me(3)}},
    {"H025", "H057", {me(4)}},
    {"H025", "H001", {me(5)}},
    {"H026", "H004", {me(1), rival(2)}},
    {"H026", "H061", {me(3)}},
    {"H026", "H016", {me(4)}},
    {"H027", "H061", {me(1)}},
    {"H027", "H004", {me(2)}},
    {"H027", "H028", {me(3), rival(4)}},
    {"H027", "H051", {me(5), rival(6)}},
    {"H028", "H001", {me(1)}},
    {"H028", "H055", {me(2), rival(3)}},
    {"H028", "H016", {me(4), rival(5)}},
    {"H029", "H057", {me(1)}},
    {"H029", "H028", {me(2), rival(3)}},
    {"H029", "H016", {me(4), rival(5)}},
    {"H030", "H033", {me(1)}},
    {"H030", "H029", {me(2)}},
    {"H030", "H031", {me(3)}},
    {"H031", "H056", {me(1), rival(2)}},
    {"H031", "H010", {me(3), rival(4)}},
    {"H031", "H059", {me(5)}},
    {"H032", "H009", {me(1), rival(2)}},
    {"H032", "H059", {me(4), rival(5)}},
    {"H032", "H055", {me(3)}},
    {"H033", "H001", {me(1)}},
    {"H033", "H030", {me(2)}},
    {"H033", "H039", {me(3)}},
    {"H037", "H028", {me(1)}},
    {"H037", "H009", {me(2)}},
    {"H037", "H005", {me(3)}},
    {"H037", "H051", {me(4)}},
    {"H038", "H007", {me(1), rival(2)}},
    {"H038", "H017", {me(3)}},
    {"H038", "H009", {me(4)}},
    {"H039", "H001", {me(1)}},
    {"H039", "H028", {me(2), rival(3)}},
    {"H039", "H002", {me(4), rival(5)}},
    {"H049", "H062", {me(1)}},
    {"H049", "H046", {me(2)}},
    {"H049", "H017", {me(3), rival(4)}},
    {"H050", "H049", {me(1)}},
    {"H050", "H062", {me(2)}},
    {"H050", "H052", {me(3), rival(4)}},
    {"H051", "H062", {me(1)}},
    {"H051", "H055", {me(2), rival(3)}},
    {"H051", "H049", {me(4), rival(5)}},
    {"H056", "H057", {me(1), rival(2)}},
    {"H056", "H001", {me(3)}},
    {"H056", "H030", {me(4)}},
    {"H056", "H029", {me(4)}},
};
// clang-format on

void greet(Reaction& run, std::span<const Meeting> meetings) {
  const Meeting& meeting = meetings[run.random(1, static_cast<int>(meetings.size())) - 1];
  for (Unit* rival : run.enemyUnits(marked({meeting.rival}))) {
    if (!run.probTest(0.3)) continue;
    for (const Line& line : meeting.lines)
      if (line.number > 0)
        run.speak(line.own ? run.actor : *rival,
                  std::string("EGGS_") + meeting.hero + "_PASSIVE_" + std::to_string(line.number), 3000,
                  line.after * 1000);
  }
}

}  // namespace

void defineBanter(SkillIndex& skills) {
  const std::span<const Meeting> all = kMeetings;
  for (std::size_t first = 0, next; first < all.size(); first = next) {
    const std::string_view hero = all[first].hero;
    for (next = first; next < all.size() && all[next].hero == hero;) ++next;
    skills.passive("EGGS_" + std::string(hero) + "_PASSIVE", Trigger::SelfEnter,
                   [meetings = all.subspan(first, next - first)](Reaction& run) { greet(run, meetings); });
  }
}

}  // namespace qel
