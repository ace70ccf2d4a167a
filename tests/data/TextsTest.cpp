#include <gtest/gtest.h>

#include <cctype>

#include "common/AmountText.h"
#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"

namespace qel {
namespace {

/// A text that names a number which a table decides.
struct Told {
  const char* text;
  const char *table, *id, *path;
  // So much of the table's unit is one of the text's: seconds of an hour.
  int unit = 1;
};

constexpr const char* kOpens = "Condition.LEVEL";
constexpr int kMinute = 60, kHour = 3600;

constexpr Told kTold[] = {
    // What opens when.
    {"Loading_Tips_87", "UnlockSystem", "Arena_System", kOpens},
    {"Loading_Tips_91", "UnlockSystem", "Club_System", kOpens},
    {"Loading_Tips_94", "UnlockSystem", "EliteStage_Substitute", kOpens},
    {"Loading_Tips_97", "UnlockSystem", "Hero_Soul", kOpens},
    {"Loading_Tips_110", "UnlockSystem", "Hero_Potential", kOpens},
    {"ClubArena_Few", "UnlockSystem", "ClubArena", kOpens},
    {"ClubArena_Grows", "UnlockSystem", "ClubArena", kOpens},
    {"Neighbour_Say_Level_1", "UnlockSystem", "Arena_System", kOpens},
    {"Neighbour_Say_Level_2", "UnlockSystem", "Club_System", kOpens},
    {"Neighbour_Say_Level_3", "UnlockSystem", "InfiniteTower", kOpens},
    {"Neighbour_Say_Level_4", "UnlockSystem", "TeamBattle_System", kOpens},
    {"Neighbour_Say_Level_5", "UnlockSystem", "Club_Game", kOpens},
    {"Neighbour_Say_Level_6", "UnlockSystem", "Adventure_Stage", kOpens},
    {"Neighbour_Say_Level_7", "UnlockSystem", "Stage_Hard", kOpens},
    {"Neighbour_Say_Level_8", "UnlockSystem", "RUX", kOpens},
    {"Neighbour_Say_Level_9", "UnlockSystem", "ClubArena", kOpens},
    {"Neighbour_Say_Level_10", "UnlockSystem", "Myth_System", kOpens},
    {"Neighbour_Say_Level_11", "UnlockSystem", "GroupBattle", kOpens},
    {"Neighbour_Say_Level_12", "UnlockSystem", "AutoChess", kOpens},
    {"Neighbour_Say_Level_13", "UnlockSystem", "GroupArena_System", kOpens},
    {"Neighbour_Say_Level_14", "UnlockSystem", "RTPK_System", kOpens},
    {"Neighbour_Say_Level_15", "UnlockSystem", "CrossArena", kOpens},
    // Prices
    {"Loading_Tips_39", "DrawPool", "HeroDiamondOnce", "Cost"},
    {"GodGuide_7_Text", "DrawPool", "HeroDiamondOnce", "Cost"},
    {"GodGuide_7_Text", "DrawPool", "HeroDiamondTen", "Cost"},
    {"GoldEgg_Rule_1", "Activity", "Act_Egg", "ActivityConfig.cost"},
    // What comes, and how fast.
    {"Loading_Tips_33", "Level", "1", "GetPower"},
    {"GodGuide_8_Text", "Level", "1", "GetPower"},
    {"SpringDesposit_Desc3", "Activity", "SpringDeposit", "ActivityConfig.perPower"},
    {"AutoChessGame_Rule_4", "ConfigValue", "AutoChess_Table", "content.purse"},
    {"Club_TrainRules", "ConfigValue", "Club_TrainHours", "content"},
    {"Adventure_Help", "ConfigValue", "Adventure_TimeRewardStore", "content", kHour},
    {"Loading_Tips_99", "ConfigValue", "Adventure_TimeRewardStore", "content", kHour},
    {"IR_Vitality_FunctionDesc", "Reset", "Adventure_Vitality", "ResetSystem.cd", kMinute},
    {"IR_Vigour_FunctionDesc", "Reset", "Adventure_Vigour", "ResetSystem.cd", kMinute},
    {"Member_UI2", "Reset", "DrawCard_DiamondFree1", "ResetSystem.cd", kHour},
    {"Member_UI2", "Reset", "DrawCard_DiamondFree2", "ResetSystem.cd", kHour},
    // Goals
    {"Heritage_Target1", "Activity", "Heritage_Hall001", "TimeFactor.value"},
    {"Club_PlaneTask_1_Desc", "Task", "Club_PlaneTask_1", "Condition.0.factor1.0"},
    {"Club_PlaneTask_2_Desc", "Task", "Club_PlaneTask_2", "Condition.0.factor1.0"},
};

/// Not as a part of a longer number: "20" stands neither in "20 000" nor in "120".
bool names(std::string_view text, const std::string& number) {
  constexpr std::string_view kBlank = "\u2009";
  const auto digit = [text](std::size_t at) { return at < text.size() && std::isdigit(text[at]) != 0; };
  for (std::size_t at = text.find(number); at != text.npos; at = text.find(number, at + 1)) {
    const std::size_t end = at + number.size();
    const bool goesOn = digit(end) || (text.substr(end).starts_with(kBlank) && digit(end + kBlank.size()));
    if (!goesOn && (at == 0 || !digit(at - 1))) return true;
  }
  return false;
}

/// Whoever changes a price, a level or a time reads here which texts speak of it.
TEST(Texts, TellTheNumbersOfTheTables) {
  ConfigReader config;
  const Strings strings;
  const auto expect = [&](const std::string& key, const Value& number, int unit, const std::string& source) {
    ASSERT_FALSE(number.isNull()) << source;
    const std::string now = amountText(number.integer() / unit), text = strings.find(key).value_or("");
    EXPECT_TRUE(names(text, now)) << source << " is " << now << " now, and " << key << " says: " << text;
  };
  for (const Told& told : kTold)
    expect(told.text, tree::at(config.getRecordById(told.table, told.id), told.path), told.unit,
           std::string(told.table) + " " + told.id);
  for (const std::string& id : config.getKeysOfTable("ActivityClubTask")) {
    const auto task = config.row<"ActivityClubTask">(id);
    expect(task["Desc"].text(), task["Condition"].at(0)["target"], 1, "ActivityClubTask " + id);
  }
}

}  // namespace
}  // namespace qel
