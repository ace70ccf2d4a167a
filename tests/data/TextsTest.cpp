/*
 * Holds the words that players read against the config tables, so that a changed table value shows
 * which texts have become wrong. Each row of the list ties one string key to one place in a table;
 * the second test reads that place, turns it into the text's unit, writes it with amountText and
 * lets a search function look for it in the string. Numbers that need arithmetic, or that come
 * from constants of the battle rules, are checked after the list. The first test stands apart and
 * compares stage prompts with the heroes in the rewards.
 */
#include <gtest/gtest.h>

#include <cctype>
#include <cmath>
#include <map>

#include "common/AmountText.h"
#include "common/Tree.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "qel/battle/core/BattleRules.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "support/NotEmpty.h"

namespace qel {
namespace {

/// A text that names a number which a table decides.
struct NumberInText {
  // A key of Strings, not the wording itself. The same key may stand in several rows, one for each
  // number in its text.
  const char* text;
  // Table and id pick a record, and the dotted path leads to the value inside it. A number in the
  // path counts from zero: "Content.1.amount" is the amount of the second reward.
  const char *table, *id, *path;
  // How many of the table's units are one of the text's, such as seconds in an hour.
  int unit = 1;
};

// The path shared by the UnlockSystem rows below, which differ in text and id.
constexpr const char* kOpens = "Condition.LEVEL";
// In seconds, to be used as a unit: a cooldown of 7200 with kHour is looked for as "2".
constexpr int kMinute = 60, kHour = 3600, kDay = 24 * kHour;

// One row stands for one number, so a text with several numbers has several rows, such as the
// seven of GodGuide_10_Text. Each row is searched for on its own: the order of the numbers in a
// text isn't checked, and two rows with equal values are both content with a single mention. A new
// text that quotes a table value needs its row here, or a change of that value goes unnoticed.
constexpr NumberInText kNumbersInTexts[] = {
    // Levels at which functions open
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
    {"GodGuide_8_Text", "Activity", "Act_Meals", "ActivityConfig.recoverDiamond"},
    {"GodGuide_8_Text", "StagePoint", "M01P01", "StaminaCost"},
    {"Loading_Tips_34", "StagePoint", "M01P01", "StaminaCost"},
    // Rewards
    {"IM_BoxSnippetR_FunctionDesc", "Reward", "IM_BoxSnippetR_1", "Content.0.amount"},
    {"IM_FAll14_FunctionDesc", "ConfigValue", "Item_FAllExchange", "content.0.amount"},
    {"GoldEgg_Rule_2", "Reward", "Act_Egg_Gold", "Content.0.amount"},
    {"List_Way_Dia_Arena_Desc", "Reward", "R_Arena_Score", "Content.1.amount"},
    {"GodGuide_11_Text", "ConfigValue", "Arena_ScoreReward", "content.4.score"},
    {"GodGuide_11_Text", "ConfigValue", "Arena_WinScore", "content"},
    {"GodGuide_11_Text", "ConfigValue", "Arena_LoseScore", "content"},
    {"Infinite_Tower_Rule_5", "ConfigValue", "Tower_FloorPay", "content.floors"},
    {"Ladder_PlacesHint", "RankReward", "RTPK_30", "Rank.1"},
    {"TolVek_Rule", "ConfigValue", "TolVek_GemChance", "content.0.value"},
    {"TolVek_Rule", "ConfigValue", "TolVek_GemChance", "content.1.value"},
    {"TolVek_Rule", "ConfigValue", "TolVek_GemChance", "content.2.value"},
    {"TolVek_Rule", "ConfigValue", "TolVek_GemChance", "content.3.value"},
    {"TolVek_Rule", "ConfigValue", "TolVek_RewardStep", "content.1.value"},
    {"TolVek_Rule", "ConfigValue", "TolVek_RewardStep", "content.2.value"},
    {"TolVek_Rule", "ConfigValue", "TolVek_RewardStep", "content.3.value"},
    {"TolVek_Rule", "ConfigValue", "TolVek_RewardStep", "content.4.value"},
    {"TolVek_Rule", "ConfigValue", "TolVek_RewardStep", "content.5.value"},
    {"TolVek_Rule", "ClubTechnologyPoint", "Club_TolVek_Reward", "Parameter.betterReward.4"},
    // Chances in percent, and after how many recruits a result is certain
    {"GodGuide_10_Text", "DrawPool", "HeroDiamondOnce", "Draws.0.weight"},
    {"GodGuide_10_Text", "DrawPool", "HeroDiamondOnce", "Draws.1.weight"},
    {"GodGuide_10_Text", "DrawPool", "HeroDiamondOnce", "Draws.2.weight"},
    {"GodGuide_10_Text", "DrawPool", "HeroDiamondOnce", "Draws.3.weight"},
    {"GodGuide_10_Text", "DrawPool", "HeroDiamondOnce", "Guarantee.0.after"},
    {"GodGuide_10_Text", "DrawPool", "HeroDiamondOnce", "Guarantee.1.after"},
    {"GodGuide_10_Text", "DrawPool", "HeroDiamondOnce", "Guarantee.2.after"},
    // Amounts, and how fast they come
    {"Loading_Tips_33", "Level", "1", "GetPower"},
    {"GodGuide_8_Text", "Level", "1", "GetPower"},
    {"GodGuide_8_Text", "Reset", "Power_Recover", "ResetSystem.cd", kMinute},
    {"Loading_Tips_32", "Reset", "Power_Recover", "ResetSystem.cd", kMinute},
    {"GodGuide_8_Text", "Activity", "Act_Meals", "ActivityConfig.FreeStamina.0.Amount"},
    {"Loading_Tips_113", "Activity", "Act_Meals", "ActivityConfig.FreeStamina.0.Amount"},
    {"GodGuide_8_Text", "StagePoint", "M01P01", "StaminaBack"},
    {"Loading_Tips_34", "StagePoint", "M01P01", "StaminaBack"},
    {"SpringDesposit_Desc3", "Activity", "SpringDeposit", "ActivityConfig.perPower"},
    {"AutoChessGame_Rule_4", "ConfigValue", "AutoChess_Table", "content.purse"},
    {"Club_TrainRules", "ConfigValue", "Club_TrainHours", "content"},
    {"Adventure_Help", "ConfigValue", "Adventure_TimeRewardStore", "content", kHour},
    {"Loading_Tips_99", "ConfigValue", "Adventure_TimeRewardStore", "content", kHour},
    {"GodGuide_9_Text", "ConfigValue", "Adventure_TimeRewardStore", "content", kHour},
    {"IR_Vitality_FunctionDesc", "Reset", "Adventure_Vitality", "ResetSystem.cd", kMinute},
    {"IR_Vigour_FunctionDesc", "Reset", "Adventure_Vigour", "ResetSystem.cd", kMinute},
    {"Member_UI2", "Reset", "DrawCard_DiamondFree1", "ResetSystem.cd", kHour},
    {"Member_UI2", "Reset", "DrawCard_DiamondFree2", "ResetSystem.cd", kHour},
    {"GodGuide_7_Text", "Reset", "DrawCard_DiamondFree1", "ResetSystem.cd", kDay},
    {"Loading_Tips_46", "Reset", "DrawCard_DiamondFree1", "ResetSystem.cd", kDay},
    {"List_Est_HeroStar_Desc", "HeroStarBase", "H002_ST1", "StarUpFactor"},
    {"MonthCard_EachDay", "MonthCard", "MC_Welfare", "Duration"},
    {"Charge_Text_12", "MonthCard", "MC_Welfare", "Duration"},
    {"StageHard_Rule_ShortNight", "StageHardRule", "ShortNight", "Seconds"},
    // How often a day
    {"Loading_Tips_49", "Reset", "DrawCard_GoldFree", "ResetSystem.setValue"},
    {"GodGuide_9_Text", "Reset", "StageSp_Gold", "ResetSystem.setValue"},
    {"GodGuide_9_Text", "Reset", "Arena_ChallengeTimes", "ResetSystem.setValue"},
    {"GodGuide_9_Text", "Reset", "Club_DonateTimes", "ResetSystem.setValue"},
    {"ClubArenaTheme_rule03", "Reset", "ClubArena_ChallengeTimes", "ResetSystem.setValue"},
    {"HeroReborn_Rule3", "HeroReborn", "HeroExp", "Times"},
    {"HeroReborn_Rule3", "HeroReborn", "EquipStar", "Times"},
    {"RTPK_UI_72", "Reset", "RTPK_RewardTimes", "ResetSystem.setValue"},
    // Goals
    {"Neighbour_Tip_WorldStage_1", "ConfigValue", "CrossArena_PromoteContinueWin", "content"},
    {"Heritage_Target1", "Activity", "Heritage_Hall001", "TimeFactor.value"},
    {"Heritage_Target2", "Activity", "Heritage_Hall002", "TimeFactor.value"},
    {"Heritage_Target3", "Activity", "Heritage_Hall003", "TimeFactor.value"},
    {"Heritage_Target4", "Activity", "Heritage_Hall004", "TimeFactor.value"},
    {"Club_PlaneTask_1_Desc", "Task", "Club_PlaneTask_1", "Condition.0.factor1.0"},
    {"Club_PlaneTask_2_Desc", "Task", "Club_PlaneTask_2", "Condition.0.factor1.0"},
};

/// Whether the text has this number, in digits or, up to twelve, as a word. Parts of longer numbers and words don't
/// count: "20" is neither in "20 000" nor in "120", and "one" not in "stone".
bool names(std::string_view text, const std::string& number) {
  // The keys are numbers as amountText writes them, since the same string is looked up here and
  // searched for in digits below.
  static const std::map<std::string, std::string, std::less<>> kWords = {
      {"1", "one"},   {"2", "two"},   {"3", "three"}, {"4", "four"}, {"5", "five"},    {"6", "six"},
      {"7", "seven"}, {"8", "eight"}, {"9", "nine"},  {"10", "ten"}, {"11", "eleven"}, {"12", "twelve"}};
  // A number that has a word but isn't found as one still gets the search in digits below, so "3
  // times" is as good as "three times".
  if (const auto word = kWords.find(number); word != kWords.end()) {
    std::string words = " ";
    // Letters become small and whatever else becomes a blank, so punctuation can't stick to a
    // word: "Win three, then rest" turns into " win three  then rest". The cast is needed because
    // isalpha takes no negative values, which the bytes of non-English characters can be.
    for (const char c : text) words += std::isalpha(static_cast<unsigned char>(c)) ? char(std::tolower(c)) : ' ';
    // The blanks on both sides make it a search for whole words. The one that words begins with
    // and the one added here let the first and the last word of a text match too.
    if ((words + " ").find(" " + word->second + " ") != words.npos) return true;
  }
  // The thin space that parts groups of digits. It is one character but several bytes in UTF-8,
  // which is why its size is added below instead of 1.
  constexpr std::string_view kBlank = "\u2009";
  // A position behind the end counts as no digit, so a number may be the last thing in a text.
  const auto digit = [text](std::size_t at) { return at < text.size() && std::isdigit(text[at]) != 0; };
  // The first hit may lie inside a longer number, so the search goes on behind it. For "20" in
  // "120 or 20" the hit at 1 is dropped because a digit stands before it, and the one at 7 counts.
  for (std::size_t at = text.find(number); at != text.npos; at = text.find(number, at + 1)) {
    const std::size_t end = at + number.size();
    // A thin space continues the number only if a digit follows it. So "20" is refused in "20
    // 000", but accepted where the space merely sets off a unit or a word.
    const bool goesOn = digit(end) || (text.substr(end).starts_with(kBlank) && digit(end + kBlank.size()));
    if (!goesOn && (at == 0 || !digit(at - 1))) return true;
  }
  return false;
}

/// The map shows below a point which hero joins there.
TEST(Texts, PromiseOnlyHeroesWhoJoin) {
  ConfigReader config;
  const Strings strings;
  int promises = 0;
  for (const std::string& id : config.getKeysOfTable("StagePoint")) {
    const Value& point = config.getRecordById("StagePoint", id);
    const std::string promise = strings.get(point["StagePrompt"].view());
    // Other prompts promise nobody and are left out. The blank before the word is part of the
    // pattern.
    if (!promise.ends_with(" joins")) continue;
    ++promises;
    // Stays empty if the first victory gives no hero. The expected text is then just " joins", so
    // a prompt that names somebody fails.
    std::string who;
    for (const Value& won : config.getRecordById("Reward", point["FirstKillReward"].view())["Content"].items())
      if (won["type"].integer() == static_cast<int>(RewardType::kHero)) who = strings.get(won["code"].text() + "_Name");
    // The whole prompt is compared, so nothing may stand before the name.
    EXPECT_EQ(promise, who + " joins") << id;
  }
  // Without this the test would pass without having checked anything once no prompt ended in "
  // joins", for example after a change of wording.
  EXPECT_GT(promises, 0);
}

/// When a price, a level or a time changes, this test names the texts that mention it.
TEST(Texts, TellTheNumbersOfTheTables) {
  ConfigReader config;
  const Strings strings;
  // Takes table values as well as computed numbers. The source is there for the failure message,
  // which has to tell what changed.
  const auto expect = [&](const std::string& key, const Value& number, int unit, const std::string& source) {
    // In a lambda ASSERT leaves just the lambda, so one wrong path is reported and the remaining
    // rows are still checked.
    ASSERT_FALSE(number.isNull()) << source;
    // The division is one of integers and drops the rest: 5400 seconds in hours would be looked
    // for as "1". A key without a string gives an empty text, in which no number is found, so a
    // missing text fails as well.
    const std::string now = amountText(number.integer() / unit), text = strings.find(key).value_or("");
    EXPECT_TRUE(names(text, now)) << source << " is " << now << " now, and " << key << " says: " << text;
  };
  for (const NumberInText& number : kNumbersInTexts)
    expect(number.text, tree::at(config.getRecordById(number.table, number.id), number.path), number.unit,
           std::string(number.table) + " " + number.id);
  // The table holds the value of one piece, while the text tells how many pieces one Prism is
  // worth, hence the reciprocal: a Value of 0.05 would have to appear as 20. Rounding removes the
  // small error of the division.
  for (const char* goods : {"IR_Gold", "IR_Power"})
    expect("GodGuide_7_Text", std::lround(1 / config.row<"Item">(goods)["Value"].number()), 1,
           std::string("What a Prism is worth in ") + goods);
  // The text names the number just below the limit: with a limit of 100 it would have to say 99.
  expect("GodGuide_8_Text", config.row<"Level">("1")["PowerLimit"].integer() - 1, 1, "Level PowerLimit, without it,");
  const auto box = config.row<"DrawPool">("HeroBox_Once");
  // "after" counts the openings that come before the sure one: with 9 the tenth is sure, and the
  // text speaks of the tenth.
  expect("HeroBox_Rule_1", box["Guarantee"].at(0)["after"].integer() + 1, 1, "The opening in which the hero is sure");
  const auto envelopes = config.row<"Activity">("Act_Envelopes");
  // The steps are the names of the members, not their values, so they have to be turned from text
  // into numbers.
  for (const auto& [paper, number] : notEmpty(envelopes["ActivityConfig"]["chargeNumber"]).members())
    expect("Activity_REDPOCKETCHARGE_Steps", std::stoi(std::string(paper)), 1, "A step to more envelopes");
  // The bonuses are fractions and the texts give percent. Rounding matters, as 100 * 0.29 is
  // slightly less than 29 in a double and cutting it off would give 28.
  for (const char* advice : {"GodGuide_2_Text", "GuideBookC4S1_Main", "StagePoint_PM01P04_Teach2"}) {
    expect(advice, std::lround(100 * rules::kPerfectBonus), 1, "kPerfectBonus");
    expect(advice, std::lround(100 * rules::kMaxComboBonus), 1, "kMaxComboBonus");
  }
  // Of the three texts above, this is the one that is also held to the smaller list of bonuses'
  // third value.
  expect("GuideBookC4S1_Main", std::lround(100 * rules::kGoodBonus), 1, "kGoodBonus");
  // These tasks carry the key of their text in Desc, so new ones are checked without a row in the
  // list above.
  for (const std::string& id : notEmpty(config.getKeysOfTable("ActivityClubTask"))) {
    const auto task = config.row<"ActivityClubTask">(id);
    expect(task["Desc"].text(), task["Condition"].at(0)["target"], 1, "ActivityClubTask " + id);
  }
}

}  // namespace
}  // namespace qel
