/*
 * Writes a scripted battle as a recording: attacks, deaths, cards, speech bubbles and guide cues
 * are entered at fixed frame numbers instead of being fought out. One GuideBattleBuilder passes
 * through six scenes, from frame 0 to frame 1130. The scenes depend on each other: cards dealt in
 * one are played in the next, and an effect is removed by the name under which it was added. at()
 * sets the frame for the calls that follow it, while unitAttack() brings its own frames, so after
 * an attack the script names the frame again.
 */
#include "qel/battle/extensions/PrologueBattle.h"

#include "qel/battle/extensions/GuideBattleBuilder.h"

namespace qel {

namespace {

using namespace record;
using Names = std::vector<std::string>;

// The part after '#' becomes the unit's proto in unit(). These strings must be defined before
// kFriends and kRivals, which copy them, because globals of one source file are initialized in the
// order of their definition.
const std::string kBrenic = "f_1_1#H002", kTarvik = "f_1_2#H001", kTolvek = "f_1_3#H028", kMaviso = "f_1_4#H016",
                  kMirenda = "f_1_5#H017", kKevlot = "f_2_3#H228", kVasmor = "e_1_2#M01P01A01E1",
                  kPlank = "e_1_1#M01P01A01E1", kCrate = "e_1_3#M01P01A01E1", kPlank2 = "e_2_1#M01P01A01E1",
                  kCrate2 = "e_2_3#M01P01A01E1";
const Names kFriends{kBrenic, kTarvik, kTolvek, kMaviso, kMirenda};
const Names kRivals{kVasmor, kPlank, kCrate, kPlank2, kCrate2};

// The id joins unit and skill, and the attack that plays the card has to name the same id. For
// example, Brenic's SK_H002_A2 with 2 points becomes "f_1_1#H002#SK_H002_A2" with a cost of 2000
// energy.
SkillCardInfo card(const std::string& unit, const std::string& skill, int points) {
  return {.id = unit + "#" + skill, .model = skill, .actor = unit, .kind = "card", .cost = points * 1000.0};
}

UnitInfo unit(const std::string& id, const std::string& model, const std::string& trait, int side, int cell,
              double health) {
  UnitInfo info;
  info.id = id;
  // "f_1_1#H002" gives "H002". An id without '#' would be taken whole, because npos + 1 is 0. The
  // model is a parameter of its own, since Vasmor's proto is M01P01A01E1 but his model is H055.
  info.proto = id.substr(id.find('#') + 1);
  info.model = model;
  info.trait = trait;
  info.name = model + "_Name";
  info.owner = side == kBattleSideA ? "player1" : "player2";
  info.pos = BattlePosition::ofCell(side, cell);
  info.cell = cell;
  info.hp = info.hpMax = health;
  // The scenes count on these two values: 600 more rage fills a hero up for a unique skill.
  info.rp = 400;
  info.rpMax = 1000;
  info.star = 7;
  info.hasUniqueSkill = true;
  return info;
}

NewPlayer player(const std::string& id, int side, const std::string& model) {
  return {.id = id,
          .side = side,
          .baseEnergy = side == kBattleSideA ? 2000.0 : 0.0,
          .energyCapacity = 10000,
          .prof = Value::map({{"head", "Model_" + model}, {"name", "#" + model + "_Name"}})};
}

void enter(GuideBattleBuilder& battle) {
  // The "Prologue" cue is switched on here and off again at frame 712, in sealBreaks().
  battle.at(0)
      .startBattle()
      .guide("Prologue", true)
      .guide("TouchEnabled", false)
      .guide("TimeScale", Value::map({{"timeScale", 2}}));
  // Everybody enters while the title is shown.
  battle.at(15);
  battle.addPlayer(player("player1", kBattleSideA, "H001"), 0).addPlayer(player("player2", kBattleSideB, "H055"), 1);
  battle.spawnUnit(unit(kBrenic, "H002", "GANK", 1, 1, 199990), {card(kBrenic, "SK_H002_A2", 2)});
  battle.spawnUnit(unit(kTarvik, "H001", "DPS", 1, 2, 199990), {card(kTarvik, "SK_H001_A3", 3)});
  battle.spawnUnit(unit(kTolvek, "H028", "DPS", 1, 3, 199990), {card(kTolvek, "SK_H028_A3", 1)});
  battle.spawnUnit(unit(kMaviso, "H016", "GANK", 1, 4, 159990), {card(kMaviso, "SK_H016_A3", 3)});
  // The cell can't be read from the id: f_1_5 stands in cell 6, as e_2_3 does on the other side,
  // and cell 5 stays empty on both.
  battle.spawnUnit(unit(kMirenda, "H017", "DPS", 1, 6, 159990), {card(kMirenda, "SK_H017_A2", 2)});
  battle.spawnUnit(unit(kVasmor, "H055", "TANK", -1, 2, 990000));
  battle.spawnUnit(unit(kPlank, "M007", "DPS", -1, 1, 120000));
  battle.spawnUnit(unit(kCrate, "M008", "TANK", -1, 3, 120000));
  battle.spawnUnit(unit(kPlank2, "M007", "DPS", -1, 4, 120000));
  battle.spawnUnit(unit(kCrate2, "M008", "TANK", -1, 6, 120000));
  battle.guide("HideEmeryEnergyBar").addObjectEvent(kVasmor, Teleport{Teleport::Center});
  battle.at(115).guide("ResumeTime");
  // The player's energy goes from its base of 2000 to 3000 in the frame in which the fighting
  // begins.
  battle.at(125).addObjectEvent("player1", SynE{3000, 0}).addObjectEvent(kBRMainLine, GoFighting{});
}

/// Vasmor hits the player's whole team, which then attacks.
void firstVolley(GuideBattleBuilder& battle) {
  // The attack starts at frame 135, hits ten times from 152 to 180 and ends at 194. The music at
  // 152 and the lightning at 194 are timed to its first hit and its end, so they have to move with
  // it.
  battle.unitAttack(
      {kVasmor, "SK_H055_A4", "unique", kFriends, 135, {152, 155, 158, 161, 164, 167, 170, 173, 176, 180}, 194, 2400});
  battle.at(152).guide("PlayMusic", Value::map({{"music", "Mus_XZ_2"}}));
  battle.at(194).guide("ChangeEnvironment", Value::map({{"event", "Lightning"}}));
  battle.guide("PlayMusic", Value::map({{"music", "Se_XZ_Stone"}}));
  battle.at(214).popBubble(kTarvik, "Xuzhang_Text_1", 1000, true);
  // The last argument is the id of the card that is played, here one that enter() dealt. The five
  // heroes' attacks overlap, each with its own frames.
  battle.unitAttack({kBrenic,
                     "SK_H002_A2",
                     "skill2",
                     {kPlank},
                     224,
                     {231, 240, 245, 249, 254, 259, 264},
                     273,
                     3100,
                     false,
                     kBrenic + "#SK_H002_A2"});
  battle.unitAttack(
      {kTolvek, "SK_H028_A3", "skill3", {kCrate}, 228, {234, 242, 257}, 256, 9200, false, kTolvek + "#SK_H028_A3"});
  battle.unitAttack({kTarvik,
                     "SK_H001_A3",
                     "skill3",
                     {kVasmor},
                     233,
                     {241, 250, 256, 268, 277, 284},
                     293,
                     5200,
                     false,
                     kTarvik + "#SK_H001_A3"});
  battle.unitAttack(
      {kMaviso, "SK_H016_A3", "skill3", {kPlank}, 262, {270, 281, 291}, 309, 7700, false, kMaviso + "#SK_H016_A3"});
  battle.unitAttack(
      {kMirenda, "SK_H017_A2", "skill2", {kCrate}, 281, {290, 298}, 309, 12000, false, kMirenda + "#SK_H017_A2"});
  // The combo countdown lasts until the EndComboCD at frame 424, when the last attack of
  // counterAttack() is over.
  battle.at(283).addObjectEvent("player1", StartComboCD{});
  battle.at(293).popBubble(kVasmor, "Xuzhang_Text_2", 1500);
  // Both heroes go from 400 to the full 1000 rage, a gain of 600, because playerActs() lets them
  // use their unique skills.
  for (const std::string& hero : {kMaviso, kMirenda}) battle.at(309).addObjectEvent(hero, SynRp{1000, 600, 600});
  // The new cards of Brenic, Tarvik and Tolvek are the ones that playerActs() plays. Their costs
  // of 3, 2 and 1 points add up to the 6000 energy that the player has there.
  battle.refreshSkillCard(kBrenic, {card(kBrenic, "SK_H002_A3", 3)});
  battle.refreshSkillCard(kTarvik, {card(kTarvik, "SK_H001_A2", 2)});
  battle.refreshSkillCard(kTolvek, {card(kTolvek, "SK_H028_A1", 1)});
  battle.refreshSkillCard(kMaviso, {card(kMaviso, "SK_H016_A2", 2)});
  battle.refreshSkillCard(kMirenda, {card(kMirenda, "SK_H017_A3", 2)});
}

// The five attacks overlap between frames 324 and 424. The last two end together at 424, where the
// countdown closes and playerActs() goes on.
void counterAttack(GuideBattleBuilder& battle) {
  battle.unitAttack(
      {kPlank, "SK_M007_A1", "skill1", {kBrenic}, 324, {335, 343, 357, 371, 374, 376, 379, 382}, 380, 2100});
  battle.unitAttack({kCrate, "SK_M007_A2", "skill2", {kTolvek}, 328, {334, 348, 354}, 362, 4100});
  battle.unitAttack({kVasmor, "SK_H055_A1", "skill1", {kTarvik}, 332, {344, 352, 358}, 377, 9800});
  battle.unitAttack({kCrate2, "SK_M007_A2", "skill2", {kTolvek}, 351, {359, 367, 377, 389, 419}, 424, 3300});
  battle.unitAttack({kPlank2, "SK_M007_A1", "skill1", {kBrenic}, 373, {385, 395, 406, 419}, 424, 2900});
  battle.at(424).addObjectEvent("player1", EndComboCD{});
  battle.popBubble(kMirenda, "Xuzhang_Text_3", 2000, true);
}

/// Five prompts: three cards, then two unique skills. Each prompt waits for the player's tap; then the record goes on
/// by itself. The player's energy falls by the costs on the cards, which shows what these numbers mean.
void playerActs(GuideBattleBuilder& battle) {
  battle.at(424).addObjectEvent("player1", SynE{6000, 0});
  // The guide's name chooses the style: "guide_3" and "guide_3_next" ask for a unique skill, the
  // "guide_2" names for a card. The point "brenic_skill3" becomes "battle_guide_brenic_skill3".
  const auto prompt = [&battle](int frame, const char* guide, const char* hero, const std::string& point) {
    const char* style = std::string_view(guide).starts_with("guide_3") ? "unique" : "card";
    battle.at(frame).addObjectEvent(kBRGuideLine, StartGuide{guide, style, hero, "battle_guide_" + point});
  };
  // Pauses before the prompts, so that players can read the speech bubbles before them.
  battle.pauseBefore(434, 75).pauseBefore(550, 25).pauseBefore(588, 40).pauseBefore(660, 65).pauseBefore(772, 25);
  // Takes the energy that is left, not the price, so the values must be worked out by hand: 6000 -
  // 3000 = 3000, then - 2000 = 1000, then - 1000 = 0. A changed card cost changes all values after
  // it.
  const auto pay = [&battle](int frame, double left) { battle.at(frame).addObjectEvent("player1", SynE{left, 0}); };
  // Each prompt stands one frame before the attack that it asks for, here 434 and 435, so nothing
  // of the attack is recorded ahead of the prompt.
  prompt(434, "guide_2", "H002", "brenic_skill3");
  battle.unitAttack({kBrenic,
                     "SK_H002_A3",
                     "skill3",
                     {kVasmor},
                     435,
                     {451, 458, 467, 473, 478},
                     495,
                     8800,
                     false,
                     kBrenic + "#SK_H002_A3"});
  battle.at(435).popBubble(kBrenic, "Xuzhang_Text_4", 2000, true);
  pay(435, 3000);
  prompt(500, "guide_2_next", "H001", "tarvik_skill2");
  battle.unitAttack(
      {kTarvik, "SK_H001_A2", "skill2", {kVasmor}, 501, {510, 517, 528}, 546, 11400, false, kTarvik + "#SK_H001_A2"});
  battle.at(501).popBubble(kTarvik, "Xuzhang_Text_5", 2000, true);
  pay(501, 1000);
  prompt(550, "guide_2_last", "H028", "tolvek_skill1");
  battle.unitAttack(
      {kTolvek, "SK_H028_A1", "skill1", {kVasmor}, 551, {556, 564, 577}, 585, 12600, false, kTolvek + "#SK_H028_A1"});
  battle.at(551).popBubble(kTolvek, "Xuzhang_Text_6", 2000, true);
  pay(551, 0);
  prompt(588, "guide_3", "H017", "mirenda");
  // A unique skill is paid with rage, not energy: it falls from 1000 to 0 in the frame in which
  // the attack starts. The attack therefore names no card.
  battle.at(589).addObjectEvent(kMirenda, SynRp{0, 0, 0});
  battle.unitAttack({kMirenda, "SK_H017_A4", "unique", kRivals, 589, {613, 617, 621, 625, 629}, 658, 14300, true});
  battle.at(658).popBubble(kTarvik, "Xuzhang_Text_7", 2000, true);
  prompt(660, "guide_3_next", "H016", "maviso");
  battle.at(661).addObjectEvent(kMaviso, SynRp{0, 0, 0});
  battle.unitAttack({kMaviso, "SK_H016_A4", "unique", kRivals, 661, {686}, 702, 48000, true});
  // Six frames after the hit at 686 the four helpers die. Vasmor is also among the targets but
  // lives on, because the next scenes need him.
  for (const std::string& fallen : {kPlank, kCrate, kPlank2, kCrate2}) battle.at(692).addObjectEvent(fallen, Die{});
  // Still at frame 692, set by the loop above. sealBreaks() removes this effect by its name
  // "seal".
  battle.addObjectEvent(kVasmor,
                        AddEffect{.animName = "fengyin_loop_vasmorfengyingai", .name = "seal", .offset = {0, 100}});
  // These cards are dealt but not played, since the player's team makes no further attack.
  battle.at(702).refreshSkillCard(kBrenic, {card(kBrenic, "SK_H002_A3", 3)});
  battle.refreshSkillCard(kTarvik, {card(kTarvik, "SK_H001_A3", 2)});
  battle.refreshSkillCard(kTolvek, {card(kTolvek, "SK_H028_A3", 1)});
  battle.refreshSkillCard(kMaviso, {card(kMaviso, "SK_H016_A3", 2)});
  battle.refreshSkillCard(kMirenda, {card(kMirenda, "SK_H017_A3", 2)});
}

/// The seal breaks, and Tolvek turns into Kevlot.
void sealBreaks(GuideBattleBuilder& battle) {
  // From here on the player only watches.
  battle.at(712).guide("Prologue", false).popBubble(kVasmor, "Xuzhang_Text_8", 2000);
  battle.at(732).addObjectEvent(kVasmor, DoUnitAct{"win"}).guide("PlayMusic", Value::map({{"music", "Mus_XZ_3"}}));
  // The seal and its bursting change over within one frame, so Vasmor is never shown without
  // either. "sealEnd" is removed in turn at 772.
  battle.at(752).addObjectEvent(kVasmor, RmEffect{"seal"});
  battle.addObjectEvent(
      kVasmor,
      AddEffect{.animName = "fengyin_baozha_vasmorfengyingai", .name = "sealEnd", .offset = {0, 100}, .time = 1});
  battle.at(772)
      .addObjectEvent(kVasmor, RmEffect{"sealEnd"})
      .addObjectEvent(kBRGuideLine, StartStory{"xuzhang_vasmor"});
  battle.at(773).guide("1v1Scene", Value::map({{"lit", Value::list({kTolvek, kVasmor})}}));
  battle.addObjectEvent(kTolvek, MoveWithDur{{-0.3, 0.5}, 500}).popBubble(kTolvek, "Xuzhang_Text_9", 2000, true);
  battle.unitAttack({kVasmor, "SK_H055_A3", "skill3", {kTolvek}, 783, {810, 841}, 853, 52000});
  battle.at(863).guide("ResumeCarmera").guide("PlayMusic", Value::map({{"music", "Mus_XZ_4"}}));
  battle.guide("ChangeEnvironment", Value::map({{"event", "Lightning"}}));
  // Tolvek is removed, not killed, in the frame in which Kevlot appears, so that one seems to
  // become the other.
  battle.at(864).addObjectEvent(kTolvek, RmUnit{});
  // Kevlot joins the enemy's side despite the "f_" in his id. His cell 3 is free, because kCrate
  // died at 692.
  battle.spawnUnit(unit(kKevlot, "H228", "DPS", -1, 3, 299990)).addObjectEvent(kKevlot, Teleport{Teleport::Center});
  battle.addObjectEvent(
      kKevlot,
      AddEffect{.animName = "fengyin_baozha_vasmorfengyingai", .name = "breakOut", .offset = {0, 150}, .time = 1});
  battle.at(865).guide("PlayMusic", Value::map({{"music", "Mus_XZ_5"}}));
  battle.guide("ChangeEnvironment", Value::map({{"event", "Variation"}}))
      .guide("Vibrate", Value::map({{"duration", 2}}));
  battle.addObjectEvent(kKevlot, DoUnitAct{"win"});
  battle.addObjectEvent(kBRMainLine, PlayVFX{.richText = "Xuzhang_Turned"});
  // These two are also the targets of Kevlot's first attack, at 905.
  for (const std::string& friendOf : {kBrenic, kMaviso}) {
    PopEmote emote;
    emote.id = "twoExclamationPoint_biaoqingfuhao";
    emote.dur = 2000;
    battle.addObjectEvent(friendOf, emote);
  }
}

/// Kevlot and Vasmor strike down the player's team.
void rampage(GuideBattleBuilder& battle) {
  battle.at(905).addObjectEvent(kKevlot, RmEffect{"breakOut"});
  // Kevlot's skills carry Tolvek's number H028, although his model is H228.
  battle.unitAttack({kKevlot, "SK_H028_A4", "unique", {kBrenic, kMaviso}, 905, {935, 938, 941, 944}, 972, 31000});
  // Deaths are written by hand and don't follow from the damage. Brenic falls at the last hit,
  // 944, and Mirenda at 1003, when the attack on her ends.
  battle.at(944).addObjectEvent(kBrenic, Die{});
  battle.unitAttack({kVasmor, "SK_H055_A1", "skill1", {kMirenda}, 958, {968, 981, 994}, 1003, 44000});
  battle.at(1003).addObjectEvent(kMirenda, Die{});
  // An attack that hits nobody; the next one hits.
  battle.unitAttack({kKevlot, "SK_H028_A1", "skill1", {kTarvik}, 1003, {}});
  battle.unitAttack({kKevlot, "SK_H028_A2", "skill2", {kTarvik}, 1016, {1044, 1051, 1057, 1063, 1069, 1086}, 0, 19000});
  battle.at(1094).addObjectEvent(kBRGuideLine, StartStory{"xuzhang_end", true});
  // The record lasts longer than its last story.
  battle.at(1130).guide("ResumeTime");
}

}  // namespace

// Each call builds the same recording anew. The scenes must keep this order: enter() spawns the
// units that the others use, and later scenes play cards and remove effects that earlier ones
// added.
BattleRecorder prologueBattle() {
  GuideBattleBuilder battle;
  enter(battle);
  firstVolley(battle);
  counterAttack(battle);
  playerActs(battle);
  sealBreaks(battle);
  rampage(battle);
  return battle.build();
}

}  // namespace qel
