#include "qel/battle/core/skill/SkillKit.h"

// What fighters say at certain points of the campaign, in speech bubbles. The battle itself doesn't change.

namespace qel {
namespace {

struct BubbleLine {
  // Milliseconds from the fighter's entrance until the line comes, and for how long it stays.
  int at, duration;
};
struct Talk {
  const char* name;
  std::vector<BubbleLine> lines;
};

/// Lines that a fighter says one after the other when it enters. Several fighters of one point may talk to each other.
/// The text key is the name with "_Desc", or with "_Desc1" and so on if there are several lines.
// clang-format off: a fighter a line
const Talk kTalks[] = {
    {"M02P01_Bub_H033", {{1000, 3000}}},
    {"M02P02_Bub_H037", {{1000, 3000}}},
    {"M02P03_Bub_H017", {{1000, 3000}}},
    {"M02P04_Bub_H005", {{1000, 3000}}},
    {"M02P04_Bub_H050", {{1000, 2500}}},
    {"M03P05_Bub_H016", {{1000, 2500}}},
    {"M04P03_Bub_H027", {{1000, 3000}}},
    {"M04P05_Bub_H025", {{1000, 2500}}},
    {"M05P03_Bub_H008", {{1000, 3000}}},
    {"M06P04_Bub_H020", {{1000, 3000}, {7000, 3000}, {13000, 3000}}},
    {"M06P04_Bub_H021", {{4000, 3000}, {10000, 3000}}},
    {"M06P08_Bub_H014", {{1500, 3000}}},
    {"M07P03_Bub_H011", {{1000, 3000}}},
    {"M07P03_Bub_H012", {{4000, 3000}}},
    {"M11P06_Bub_H039", {{1000, 3000}}},
    {"M12P02_Bub_H026", {{1000, 3000}, {7000, 3000}, {13000, 3000}}},
    {"M12P02_Bub_H004", {{4000, 3000}, {10000, 3000}}},
    {"M12P03_Bub_H008", {{1000, 3000}, {7000, 3000}}},
    {"M12P03_Bub_H009", {{4000, 3000}}},
    {"M12P04_Bub_H007", {{1000, 3000}, {6000, 3000}}},
    {"M12P04_Bub_H018", {{3500, 3000}, {8500, 3000}}},
    {"M12P07_Bub_H032", {{1000, 3000}}},
    {"M12P07_Bub_H007", {{4500, 3000}}},
    {"M12P08_Bub_H017", {{1000, 3000}, {10000, 3000}}},
    {"M12P08_Bub_H018", {{4000, 3000}}},
    {"M12P08_Bub_H009", {{7000, 3000}}},
    {"M13P06_Bub_H012", {{1000, 3000}, {5000, 2000}, {7000, 2000}, {12000, 3000}}},
    {"M13P06_Bub_H011", {{2000, 2000}, {4000, 3000}, {7000, 2000}, {12000, 3000}}},
    {"M13P06_Bub_H010", {{9000, 3000}}},
    {"M14P02_Bub_H009", {{50000, 3000}}},
    {"M14P07_Bub_H034", {{20000, 3000}}},
    {"M15P03_Bub_H051", {{1000, 2500}}},
    {"M15P04_Bub_H050", {{1000, 2500}, {4000, 2500}, {7000, 2500}, {10000, 3000}}},
    {"M14P01_Bub_M007_1", {{1000, 3000}, {7000, 3000}, {13000, 3000}, {19000, 3000}}},
    {"M14P01_Bub_M007_2", {{4000, 3000}, {10000, 3000}, {16000, 3000}, {22000, 3000}}},
};
/// Points of the campaign at which a fighter says one line when it enters.
constexpr const char* kPointsWithLine[] = {
    "M02P01", "M02P02", "M02P03", "M02P04", "M02P05", "M03P01", "M03P02", "M03P03", "M03P04", "M03P05",
    "M03P06", "M04P02", "M04P03", "M04P04", "M04P05", "M04P06", "M05P01", "M05P02", "M05P03", "M05P04",
    "M05P05", "M05P06", "M05P07", "M06P02", "M06P03", "M06P04", "M06P07", "M06P08",
};
/// Single lines that a fighter says when it enters. The name is also the text key.
const Talk kSingleLines[] = {
    {"SK_Bub_M02P05_M010", {{1000, 3000}}},  {"SK_Bub_M02P05_H017", {{1000, 3000}}},
    {"SK_Bub_M02P05_H018", {{3000, 3000}}},  {"SK_Bub_M02P05_H017_1", {{0, 3000}}},
    {"SK_Bub_M02P05_H017_2", {{300, 3000}}}, {"SK_Bub_M02P05_H017_3", {{500, 3000}}},
    {"SK_Bub_MythM01P01", {{0, 3000}}},      {"SK_Bub_MythM01P02", {{0, 3000}}},
    {"SK_Bub_MythM05P01", {{0, 3000}}},
};
/// Lines that a fighter shouts before each of its unique skills, and their delay in milliseconds.
constexpr std::pair<const char*, int> kShouts[] = {{"M01P01_Bub_H003", 3000}, {"M01P02_Bub_H002", 2000}};
// clang-format on

void say(Run& run, const Talk& talk) {
  for (std::size_t i = 0; i < talk.lines.size(); ++i) {
    const std::string number = talk.lines.size() > 1 ? std::to_string(i + 1) : "";
    run.speak(run.actor, std::string(talk.name) + "_Desc" + number, talk.lines[i].duration, talk.lines[i].at);
  }
}

/// The fighter runs away if Mirenda (H017) is among its enemies.
void fleeFromMirenda(Reaction& run) {
  if (run.enemyUnits(marked({"H017"})).empty()) return;
  run.speak(run.actor, "SK_Bub_MythM05P04", 3000);
  run.delayCall(3000, [&run] { run.flee(1000); });
}

}  // namespace

void defineBubbles(SkillIndex& skills) {
  for (const Talk& talk : kTalks)
    skills.passive(talk.name, Trigger::SelfEnter, [&talk](Reaction& run) { say(run, talk); });
  for (const Talk& talk : kSingleLines)
    skills.passive(talk.name, Trigger::SelfEnter, [&talk](Reaction& run) {
      run.speak(run.actor, talk.name, talk.lines.front().duration, talk.lines.front().at);
    });
  for (const char* point : kPointsWithLine) {
    const std::string name = std::string("SK_Bub_") + point + "B01";
    skills.passive(name, Trigger::SelfEnter, [name](Reaction& run) { run.speak(run.actor, name, 2000, 100); });
  }
  skills.passive("SK_Bub_M06P06B01", Trigger::SelfEnter, [](Reaction& run) {
    // The result isn't used, but the random number has to be drawn, or stored battles would end differently.
    run.randomN(1, run.enemyUnits());
    for (const char* line : {"SK_Bub_M06P06B01", "SK_Bub_M06P06B02"}) run.speak(run.actor, line, 2000, 100);
  });
  skills.passive("SK_Bub_MythM05P04", Trigger::SelfEnter, fleeFromMirenda);
  for (const auto& [name, delay] : kShouts)
    skills
        .passive(name, Trigger::BeforeUniqueSkill,
                 [name = name, delay = delay](Reaction& run) {
                   run.speak(run.actor, {{std::string(name) + "_Desc", 3000}}, "boom", delay);
                 })
        .ownSkillsOnly();
}

}  // namespace qel
