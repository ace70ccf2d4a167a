/*
 * Lets a hero comment on a rival when it enters the fight. A table lists the meetings, sorted into
 * blocks by hero, and registration turns each block into one passive skill that holds a view of
 * its rows. When the hero enters, that skill draws one row, looks for its rival among the enemies,
 * and by chance schedules the row's lines for both speakers. The table is constant and nothing is
 * remembered between entrances.
 */
#include <span>

#include "qel/battle/core/skill/SkillKit.h"

// A hero that meets a certain other hero among the enemies may say something, and that hero may answer. This changes
// nothing in the battle except that it draws random numbers.

namespace qel {
namespace {

// A default Line has the number 0, which marks an unused slot; real lines therefore count from 1.
struct Line {
  // False for a line of the rival.
  bool own = true;
  // The number in the text's key: EGGS_H001_PASSIVE_2.
  int number = 0;
  // Seconds until the line is spoken.
  int after = 0;
};
// The default delays suit the usual order, in which the hero speaks after 1 second and the rival
// answers after 6. Rows in which the rival opens, or the hero speaks twice, give the later delay
// themselves.
constexpr Line ownLine(int number, int after = 1) { return {true, number, after}; }
constexpr Line rivalLine(int number, int after = 6) { return {false, number, after}; }

/// What is said when `hero` meets `rival`.
struct Meeting {
  // Rows with the same hero must stay next to each other. A separate second block would be
  // registered as another skill under the same name.
  const char* hero;
  // Compared with the marks of the enemies, so more than one enemy can match.
  const char* rival;
  // A row with a single line leaves the second slot at its default, and it is skipped when the
  // lines are spoken.
  std::array<Line, 2> lines;
};
// clang-format off: a line a meeting
constexpr Meeting kMeetings[] = {
    {"H001", "H201", {ownLine(1)}},
    {"H001", "H028", {ownLine(2), rivalLine(3)}},
    {"H001", "H004", {ownLine(4)}},
    {"H002", "H223", {ownLine(1)}},
    {"H002", "H006", {ownLine(2), rivalLine(3)}},
    {"H002", "H008", {ownLine(4)}},
    {"H003", "H222", {ownLine(1)}},
    {"H003", "H019", {ownLine(2)}},
    {"H003", "H017", {ownLine(3)}},
    {"H004", "H061", {ownLine(1)}},
    {"H004", "H026", {ownLine(2)}},
    {"H004", "H017", {ownLine(3)}},
    {"H005", "H017", {rivalLine(1, 1), ownLine(2, 6)}},
    {"H005", "H037", {ownLine(3)}},
    {"H005", "H001", {ownLine(4)}},
    {"H006", "H018", {ownLine(1, 6)}},
    {"H006", "H027", {ownLine(2), rivalLine(3)}},
    {"H006", "H003", {ownLine(4)}},
    {"H007", "H033", {ownLine(1, 6)}},
    {"H007", "H018", {ownLine(2)}},
    {"H007", "H008", {ownLine(3)}},
    {"H008", "H009", {ownLine(1), rivalLine(2)}},
    {"H008", "H007", {ownLine(3)}},
    {"H008", "H002", {ownLine(4)}},
    {"H009", "H038", {ownLine(1)}},
    {"H009", "H007", {ownLine(2)}},
    {"H009", "H008", {ownLine(3)}},
    {"H009", "H003", {ownLine(4)}},
    {"H010", "H057", {ownLine(1)}},
    {"H010", "H031", {ownLine(2), rivalLine(3)}},
    {"H010", "H011", {ownLine(4)}},
    {"H011", "H012", {ownLine(1)}},
    {"H011", "H042", {ownLine(2)}},
    {"H011", "H031", {ownLine(3)}},
    {"H011", "H002", {ownLine(4)}},
    {"H013", "H014", {ownLine(1), rivalLine(2)}},
    {"H013", "H017", {ownLine(3), rivalLine(4)}},
    {"H013", "H001", {ownLine(5)}},
    {"H013", "H051", {ownLine(6)}},
    {"H014", "H013", {ownLine(1)}},
    {"H014", "H034", {ownLine(2), rivalLine(3)}},
    {"H014", "H005", {ownLine(4), rivalLine(5)}},
    {"H015", "H049", {ownLine(1)}},
    {"H015", "H035", {ownLine(2)}},
    {"H015", "H014", {ownLine(3)}},
    {"H016", "H051", {ownLine(1)}},
    {"H016", "H028", {ownLine(2), rivalLine(3)}},
    {"H016", "H017", {rivalLine(4, 1), ownLine(5, 6)}},
    {"H017", "H005", {ownLine(1)}},
    {"H017", "H006", {ownLine(2)}},
    {"H017", "H044", {ownLine(3)}},
    {"H018", "H007", {ownLine(1)}},
    {"H018", "H061", {ownLine(2)}},
    {"H018", "H015", {ownLine(3)}},
    {"H019", "H003", {ownLine(5)}},
    {"H019", "H020", {ownLine(1), rivalLine(2)}},
    {"H019", "H036", {rivalLine(3, 1), ownLine(4, 6)}},
    {"H020", "H019", {ownLine(1)}},
    {"H020", "H013", {ownLine(2)}},
    {"H020", "H021", {ownLine(3)}},
    {"H020", "H003", {ownLine(4), ownLine(5, 6)}},
    {"H021", "H020", {ownLine(1)}},
    {"H021", "H025", {ownLine(2)}},
    {"H021", "H019", {ownLine(3)}},
    {"H025", "H061", {ownLine(1), rivalLine(2)}},
    {"H025", "H055", {ownLine(3)}},
    {"H025", "H057", {ownLine(4)}},
    {"H025", "H001", {ownLine(5)}},
    {"H026", "H004", {ownLine(1), rivalLine(2)}},
    {"H026", "H061", {ownLine(3)}},
    {"H026", "H016", {ownLine(4)}},
    {"H027", "H061", {ownLine(1)}},
    {"H027", "H004", {ownLine(2)}},
    {"H027", "H028", {ownLine(3), rivalLine(4)}},
    {"H027", "H051", {ownLine(5), rivalLine(6)}},
    {"H028", "H001", {ownLine(1)}},
    {"H028", "H055", {ownLine(2), rivalLine(3)}},
    {"H028", "H016", {ownLine(4), rivalLine(5)}},
    {"H029", "H057", {ownLine(1)}},
    {"H029", "H028", {ownLine(2), rivalLine(3)}},
    {"H029", "H016", {ownLine(4), rivalLine(5)}},
    {"H030", "H033", {ownLine(1)}},
    {"H030", "H029", {ownLine(2)}},
    {"H030", "H031", {ownLine(3)}},
    {"H031", "H056", {ownLine(1), rivalLine(2)}},
    {"H031", "H010", {ownLine(3), rivalLine(4)}},
    {"H031", "H059", {ownLine(5)}},
    {"H032", "H009", {ownLine(1), rivalLine(2)}},
    {"H032", "H059", {ownLine(4), rivalLine(5)}},
    {"H032", "H055", {ownLine(3)}},
    {"H033", "H001", {ownLine(1)}},
    {"H033", "H030", {ownLine(2)}},
    {"H033", "H039", {ownLine(3)}},
    {"H037", "H028", {ownLine(1)}},
    {"H037", "H009", {ownLine(2)}},
    {"H037", "H005", {ownLine(3)}},
    {"H037", "H051", {ownLine(4)}},
    {"H038", "H007", {ownLine(1), rivalLine(2)}},
    {"H038", "H017", {ownLine(3)}},
    {"H038", "H009", {ownLine(4)}},
    {"H039", "H001", {ownLine(1)}},
    {"H039", "H028", {ownLine(2), rivalLine(3)}},
    {"H039", "H002", {ownLine(4), rivalLine(5)}},
    {"H049", "H062", {ownLine(1)}},
    {"H049", "H046", {ownLine(2)}},
    {"H049", "H017", {ownLine(3), rivalLine(4)}},
    {"H050", "H049", {ownLine(1)}},
    {"H050", "H062", {ownLine(2)}},
    {"H050", "H052", {ownLine(3), rivalLine(4)}},
    {"H051", "H062", {ownLine(1)}},
    {"H051", "H055", {ownLine(2), rivalLine(3)}},
    {"H051", "H049", {ownLine(4), rivalLine(5)}},
    {"H056", "H057", {ownLine(1), rivalLine(2)}},
    {"H056", "H001", {ownLine(3)}},
    {"H056", "H030", {ownLine(4)}},
    {"H056", "H029", {ownLine(4)}},
};
// clang-format on

void startBanter(Reaction& run, std::span<const Meeting> meetings) {
  // The row is drawn before anybody knows whether its rival is present, so a hero can stay silent
  // although another of its rivals is there. H001 has three rows: facing only H028, it speaks with
  // a chance of 1/3 * 0.3, or 10%. The subtraction turns 1 to 3 into the indexes 0 to 2. The list
  // must not be empty, which registration ensures.
  const Meeting& meeting = meetings[run.random(1, static_cast<int>(meetings.size())) - 1];
  for (Unit* rival : run.enemyUnits(marked({meeting.rival}))) {
    // One draw for each matching enemy, and none if the rival is absent. Adding or dropping a draw
    // would shift the random numbers that the rest of the battle gets.
    if (!run.probTest(0.3)) continue;
    // The text key carries the hero's name even when the rival speaks. When H005 meets H017, the
    // rival says EGGS_H005_PASSIVE_1 after 1000 ms and the hero answers with EGGS_H005_PASSIVE_2
    // after 6000 ms.
    for (const Line& line : meeting.lines)
      if (line.number > 0)
        run.speak(line.own ? run.actor : *rival,
                  std::string("EGGS_") + meeting.hero + "_PASSIVE_" + std::to_string(line.number), 3000,
                  line.after * 1000);
  }
}

}  // namespace

// Cuts the table into one block per hero. For H001 the block starts at 0 and ends before 3, and
// the next hero's block starts at 3.
void defineBanter(SkillIndex& skills) {
  // The skills keep views into the table rather than copies. This works because the table has
  // static lifetime and outlasts this call.
  const std::span<const Meeting> all = kMeetings;
  for (std::size_t first = 0, next; first < all.size(); first = next) {
    // A string_view makes the comparison below go by the text; two const char* would be compared
    // by address.
    const std::string_view hero = all[first].hero;
    // The bound is tested first, so the last block ends at the table's end without reading past
    // it. The first pass matches the row at `first` itself, so no block is empty and the outer
    // loop moves on.
    for (next = first; next < all.size() && all[next].hero == hero;) ++next;
    skills.passive("EGGS_" + std::string(hero) + "_PASSIVE", Trigger::SelfEnter,
                   [meetings = all.subspan(first, next - first)](Reaction& run) { startBanter(run, meetings); });
  }
}

}  // namespace qel
