/*
 * Holds the popups in which the player decides something during a run: which hero to recruit,
 * which enemy party to fight, which boxes to open and whom to revive after a defeat. The popups
 * about a cell look up its element on entry and close when it is gone. They then build their
 * choices from the element's record and the config, and hand the decision to a callback or to
 * MythSystem. Recruiting and reviving take two popups in a row, the first of which opens the
 * second and closes once the matter is settled.
 */
#include "qel/gameplay/myth/view/MythChoices.h"

#include <algorithm>

#include "common/Fields.h"
#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Action.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/ScrollArrows.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/myth/view/MythFaces.h"
#include "qel/gameplay/recharge/api.h"
#include "qel/utils/Audio.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {
namespace {

bool isGuiding(const Actor& actor) { return actor.get<StoryDirector>().getGuideAgent().isGuiding(); }

/// What makes a hero himself comes first, what helps everybody last; otherwise as he wears them.
std::vector<const HeroSoulItem*> soulsOf(World& world, const Hero& hero) {
  std::vector<const HeroSoulItem*> souls;
  for (const auto& slot : hero.getSoulSlotArray())
    if (const HeroSoulItem* soul = world.get<HeroSoulBag>().getSoulById(slot->getSoulId())) souls.push_back(soul);
  // Talent ranks 1, anger 2, halo 4 and any other type 3. The stable sort keeps the order of the
  // slots within a rank: slots with halo, other, talent come out as talent, other, halo.
  const auto rank = [](const HeroSoulItem* soul) {
    const std::string_view kind = soul->getConfig()["Type"].view();
    return kind == HeroSoulType::kTalent ? 1 : kind == HeroSoulType::kAnger ? 2 : kind == HeroSoulType::kHalo ? 4 : 3;
  };
  std::stable_sort(souls.begin(), souls.end(), [&](const auto* a, const auto* b) { return rank(a) < rank(b); });
  return souls;
}

// Null both when there is no such cell and when the cell is empty, so callers need a single check.
const GridElement* elementAt(MythGame& game, GridPos pos) {
  const GridCell* cell = game.getFloor().getGrid(pos);
  return cell ? cell->getElement() : nullptr;
}

}  // namespace

// Hides the node at `path` at once and fades it in when the opening animation has ended. The test
// for opacity 0 keeps a further event of this kind from starting the fade again on a part that can
// already be seen.
void MythSheetMediator::showAfterSheet(std::string path) {
  child(path).setOpacity(0);
  mapEvent(EVT_MYTH_POP_ANIM_END, [this, path = std::move(path)](const None&) {
    if (Node& part = child(path); part.opacity() == 0) part.run(fadeIn(0.16f));
  });
}

// The callback captures the client and not `from`, so it doesn't need the asking popup to be there
// still when the player agrees.
void askForDiamonds(QelPopupViewMediator& from) {
  from.popup(kMythCommonNoticeView,
             {.title = from.text("MYTH_DIAMOND_TITLE"),
              .showStr = from.text("Myth_DIAMOND_NOT_ENOUGH_CONTENT"),
              .surBtnName = from.text("MYTH_GAME_SURE"),
              .cancelBtnName = from.text("MYTH_GAME_CANCEL"),
              .sureBtnCallback = [&client = from.client()] { client.open(Route::to(kRechargeMainView)); }});
}

// --- heroes

void MythChooseHeroMediator::enterWithData(const MythChoice& data) {
  _data = data;
  const GridElement* element = elementAt(_system.getMythGame(), GridPos::of(data.pos));
  if (!element) return close();
  for (const Value& id : element->record()["npcs"].items()) _heroes.push_back(id.text());
  // Picks the title here, and in onTouchMaskLayer() decides whether a tap beside the sheet may
  // close it.
  _own = element->getType() == ElementType::KElementNpcCownedSel;
  setText("main.title.title", text(_own ? "MYTH_CHOOESE_TRAIN_HERO_TITLE" : "MYTH_CHOOESE_HERO_TITLE"));
  setText("main.title.desc", text(element->getStateEffect()["text"].view()));
  auto& list = view().child<ScrollView>("main.hero_list");
  // Places count from 1, both in fill() and invite() and in what the `choose` callback receives;
  // _heroes is read at place - 1.
  for (std::size_t i = 0; i < _heroes.size(); ++i)
    fill(list.content().add(child("cell").clone()), static_cast<int>(i) + 1);
  constexpr float kThree = 3 * 350;
  bindWidget<ScrollArrows>("edges", {&list, kThree});
  // While a guide is running, the button is hidden and onBack() does nothing, so the guided step
  // can't be skipped by either.
  child("edges.btn_close").setVisible(!isGuiding(*this));
  onTap("edges.btn_close", &MythChooseHeroMediator::onBack);
  mapEvent(EVT_MYTH_CHOOSE_HERO_INDEX, &MythChooseHeroMediator::chosen);
  showAfterSheet("main.hero_list");
}

void MythChooseHeroMediator::didFinishEnterTransition() {
  MythSheetMediator::didFinishEnterTransition();
  // Sent after the base class's part and not from enterWithData(), so whoever waits for this name
  // hears of it when the sheet has finished opening.
  notifyWaiting("enter_myth_choose_hero_view");
}

void MythChooseHeroMediator::onTouchMaskLayer() {
  if (!_own) onBack();
}

void MythChooseHeroMediator::onBack() {
  if (!isGuiding(*this)) close();
}

void MythChooseHeroMediator::fill(Node& cell, int place) {
  const std::string& id = _heroes[static_cast<std::size_t>(place) - 1];
  const Value& row = world().config().getRecordById("MythEnemy", id);
  Figure& figure = cell.child("hero_panel.hero").make<Figure>(row["BattleModel"].view(), 1.52f);
  figure.setTouchable(false);
  figure.play("stand", true);
  cell.child<Sprite>("bg.names.herotype_icon").setPicture(Pictures::icon(row["Type"].view(), 30));
  cell.child<Label>("bg.names.name_text").setText(_system.getMythHeroName(id));
  cell.child<Label>("bg.names.rare").setText(text("Rarity_" + row["Rarity"].text()));
  cell.child<Label>("bg.pos_text").setText(text(row["RoleDesc"].view()));
  onTap(cell.child("inviteBtn"), [this, place] { invite(place); });
}

// First half of a recruitment: remembers the place and opens the hero's details. Nothing is chosen
// yet, because the player can still close the details and invite someone else, which overwrites
// _index.
void MythChooseHeroMediator::invite(int place) {
  const std::string& id = _heroes[static_cast<std::size_t>(place) - 1];
  if (!_data.choose) return;
  // A hero can join a run once; one who is already in the fighter book gets a tip and no details.
  if (_system.getMythGame().getMythPlayer().getFighterBook().getFighterById(id))
    return showTip(text("MYTH_HAVE_GET_HERO_TIP"));
  _index = place;
  popup(kMythChooseHeroInfoView, {.heroId = id});
}

// Second half, run when the details popup dispatches EVT_MYTH_CHOOSE_HERO_INDEX. The event carries
// no hero, so the place comes from _index, and 0 means that nobody was invited from this sheet.
void MythChooseHeroMediator::chosen() {
  if (!_data.choose || _index == 0) return;
  _data.choose(_index);
  notifyWaiting("myth_choose_hero_finish");
  close();
}

// Shows one hero in detail, mixing two sources: the row of "MythEnemy", and the player's own hero
// named by its InheritHero. `own` is null when the row names nobody or the player lacks that hero,
// and showInheritance() has to cope with both.
void MythChooseHeroInfoMediator::enterWithData(const MythHeroInfo& data) {
  const Value& row = world().config().getRecordById("MythEnemy", data.heroId);
  const std::string inherit = row["InheritHero"].text();
  const Hero* own = inherit.empty() ? nullptr : world().get<HeroList>().getHeroById(inherit);
  _figure = &child("main.hero").make<Figure>(row["BattleModel"].view(), 1.3f);
  _figure->play("stand", true);
  onTap("main.herotouch", &MythChooseHeroInfoMediator::showOff);
  setText("main.sheet.names.heroName", text(row["Name"].view()));
  view().child<Sprite>("main.sheet.names.heroType").setPicture(Pictures::icon(row["Type"].view(), 32));
  setText("main.sheet.names.rare", text("Rarity_" + row["Rarity"].text()));
  // The player's own hero lends his stars; otherwise the row's count applies, and 0 hides the
  // stars altogether.
  const int star = own ? own->getStar() : static_cast<int>(row["Star"].integer());
  child("main.sheet.stars").setVisible(star > 0);
  if (star > 0) showStars(child("main.sheet.stars"), star, star, 22);
  showSkills(row);
  showInheritance(own);
  Button& sure = view().child<Button>("main.sheet.sureBtn");
  sure.setVisible(!data.bNotRecruit);
  // The popup doesn't call the choice itself. The event reaches MythChooseHeroMediator::chosen(),
  // which knows the place in the list.
  onTap(sure, [this] {
    dispatch(EVT_MYTH_CHOOSE_HERO_INDEX);
    close();
  });
  if (const std::string voice = row["InheritFlags"].text(); !voice.empty()) get<Audio>().play("voice_" + voice + "_a1");
}

/// What he does on the stage. Whoever has a hero behind him can do what that one can.
void MythChooseHeroInfoMediator::showSkills(const Value& row) {
  Node& list = child("main.sheet.skills");
  const std::string hero = row["InheritHero"].text();
  const auto add = [&](std::string_view id) -> Node& {
    auto& icon = list.add(std::make_unique<Sprite>(Pictures::icon(id, 58)));
    icon.setSize({58, 58});
    return icon;
  };
  // Without a hero behind him, his skills come from the row itself, and each icon explains itself
  // while held. The other case below opens the full skill popup on a tap.
  if (hero.empty()) {
    const MythFighter* known =
        get<MythSystem>().getMythGame().getMythPlayer().getFighterBook().getFighterById(row["Id"].view());
    // Only a fighter who is already in the book can have awakened; for anybody else `known` is
    // null and the plain unique skill is shown.
    const bool awakened = known && known->getInheritInfo()["awakenUnique"].boolean();
    std::vector<std::string> ids{row[awakened ? "UniqueAwakenSkill" : "UniqueSkill"].text()};
    for (const Value& id : row["Skill"].items()) ids.push_back(id.text());
    for (const std::string& id : ids) {
      // Ids without a row in "Skill" are passed over before the prototype is asked for.
      if (!world().config().getRecordById("Skill", id).isMap()) continue;
      const SkillPrototype& skill = world().get<PrototypeFactory>().getSkillPrototype(id);
      showTipWhileHeld(add(id), text("Myth_SKILL_NAME_TIP", Value::map({{"name", skill.getName()}})),
                       text("Myth_SKILL_TIP", Value::map({{"desc", skill.getDesc(1)}})));
    }
    return;
  }
  std::vector<SkillIcon> skills = get<HeroSystem>().getHeroShowData(hero).skills;
  std::erase_if(skills, [this](const SkillIcon& skill) {
    return world().config().getDataByNameIdAndKey("Skill", skill.id, "Type").view() == "PASSIVE";
  });
  // Collected after the passive skills are gone, so that slots and icons share their order. The
  // popup gets all slots and the tapped one's place counted from 1: the icon at i = 0 opens place
  // 1.
  std::vector<std::string> slots;
  for (const SkillIcon& skill : skills) slots.push_back(skill.slotId);
  for (std::size_t i = 0; i < skills.size(); ++i)
    onTap(add(skills[i].id), [this, hero, slots, i] {
      popup(kSkillShowTipView, {hero, slots, static_cast<int>(i) + 1});
    });
}

// The icons share a single tip node, so its texts are written again with each press instead of
// once in advance.
void MythChooseHeroInfoMediator::showTipWhileHeld(Node& icon, const std::string& name, const std::string& words) {
  whilePressed(icon, [this, name, words](bool pressed) {
    child("main.skillTip").setVisible(pressed);
    setText("main.skillTip.name", name);
    setRichText("main.skillTip.desc", words);
  });
}

/// What of the player's own hero comes along; or that there is none.
void MythChooseHeroInfoMediator::showInheritance(const Hero* own) {
  // The text grows line by line: the map's share, the share for stars, then what is missing.
  // Without an own hero the first two fall away, and the two "no hero" texts remain.
  MythGame& game = get<MythSystem>().getMythGame();
  std::string told;
  if (own) {
    const auto percent = [this](double share) {
      return text("MYTH_COMMON_INHERIT_RATE", Value::map({{"rate", numberText(share * 100)}}));
    };
    // The share of the map is told only while the game is open, since it is looked up by the map's
    // id. It ends in a line break because the share for stars follows in any case.
    if (game.isOpen())
      told = text("MYTH_COMMON_INHERIT_STR",
                  Value::map({{"rate", percent(MythMap(world(), game.getMapId()).getInherit())}})) +
             "\n";
    // Indexed by the star count itself, without subtracting 1: three stars read entry 3, and entry
    // 0 belongs to a hero without stars. An entry of 0.25 is shown as 25.
    const Value& stars = world().config().constant("Myth_StarInherit");
    told += text("MYTH_STAR_INHERIT_STR",
                 Value::map({{"rate", percent(stars.at(static_cast<std::size_t>(own->getStar())).number())},
                             {"level", own->getStar()}}));
  }
  const auto souls = own ? soulsOf(world(), *own) : std::vector<const HeroSoulItem*>();
  for (const HeroSoulItem* soul : souls) {
    Node& icon = child("main.sheet.souls").add(get<IconFactory>().createIcon(soul->getId(), 0, {.size = 52}));
    const int level = soul->getAttrLevel();
    // The tip is rich text: first the name of the soul's type, then the skill's effects and its
    // battle effects, each on a line of its own.
    std::string does = get<HeroSoulSystem>().getSoulTypeName(soul->getConfig()["Type"].view());
    for (const auto& all : {soul->getSkill().getEffectDescs(level), soul->getSkill().getBattleEffectsDesc(level)})
      for (const std::string& effect : all) does += "<br/>" + effect;
    showTipWhileHeld(
        icon, text("MYTH_CHOOSE_HERO_SOUL_NAME1", Value::map({{"name", soul->getName()}, {"level", level}})), does);
  }
  // Also reached by an own hero who wears no souls; then the shares are already in `told` and need
  // a line break before this text.
  if (souls.empty()) told += (told.empty() ? "" : "\n") + text("Myth_No_Hero_Text1");
  if (!own) told += "\n" + text("Myth_No_Hero_Text2");
  setText("main.sheet.inherit", told);
}

/// One movement after another, each when the last one has ended.
void MythChooseHeroInfoMediator::showOff() {
  // Taps during a movement are dropped, so a movement is neither cut short nor followed by a queue
  // of others.
  if (_moves) return;
  constexpr const char* kMovements[] = {"unique", "skill1", "skill2", "skill3"};
  _moves = true;
  _figure->play(kMovements[_movement]);
  _ended = _figure->onEnd([this] {
    _moves = false;
    // Runs 0, 1, 2, 3 and back to 0. The 4 has to match the length of kMovements, or an entry is
    // left out or read past the end.
    _movement = (_movement + 1) % 4;
    _ended = {};
  });
}

// --- parties

void MythChooseEnemyMediator::enterWithData(const MythChoice& data) {
  _data = data;
  // The cast gives null for a missing element as well as for one of another kind; both close the
  // popup.
  const auto* choice = dynamic_cast<const GridEnemyChoice*>(elementAt(_system.getMythGame(), GridPos::of(data.pos)));
  if (!choice) return close();
  setText("main.title", text("MYTH_CHOOESE_ENEMY_TITLE"));
  setText("main.desc", text(choice->getTextDesStr()));
  for (const auto& [index, party] : choice->getEnemysList())
    fill(child("main.hero_list").add(child("cell").clone()), index, party, choice->getSelectedDifficult());
  showAfterSheet("main.hero_list");
}

void MythChooseEnemyMediator::fill(Node& cell, int index, const GridStageEnemy& party, int selected) {
  const Value& stage = party.getConfig();
  Figure& figure = cell.child("hero_panel").make<Figure>(party.getModelId(), 1.0f);
  // Mirrors the figure, so that it faces the other way.
  figure.setScale({-1, 1});
  figure.play("stand", true);
  cell.child<Label>("name_text").setText(text(stage["EnemyName"].view()));
  cell.child<Sprite>("pay.herotype_icon").setPicture(Pictures::icon(stage["Type"].view(), 26));
  cell.child<Label>("pay.perk_num").setText(stage["Perks"].text());
  cell.child<Label>("power.fight_num").setText(GameStyle::amountText(static_cast<std::int64_t>(party.getCombat())));
  // A `selected` of 0 means that no difficulty has been picked yet, and all parties are open. With
  // 2 picked, parties of difficulty 1 and 3 turn gray and answer taps with a tip, while those of 2
  // stay open.
  const bool locked = selected > 0 && selected != party.getDifficulty();
  if (locked) {
    cell.setGray(true);
    for (Node* part : {static_cast<Node*>(&figure), &cell.child("inviteBtn")})
      onTap(*part, [this] { showTip(text("MYTH_HAVE_CHOOSE_DIFFCULT_TIP")); });
    return;
  }
  onTap(cell.child("inviteBtn"), [this, index] {
    // Copied before close(), so that the call afterwards doesn't read a member of a popup that may
    // be gone.
    const auto choose = _data.choose;
    close();
    if (choose) choose(index);
  });
  Node& line = cell.child("enemy_bg");
  for (const auto& [place, face] : mythParty(world(), party.getPlayerData())) line.add(makePortrait(face.hero, 40));
  // The portraits of the party are visible for as long as a finger rests on the figure.
  whilePressed(figure, [&line](bool pressed) { line.setVisible(pressed); });
}

// --- boxes

const GridElement* MythGetRewardBoxMediator::element() const { return elementAt(_system.getMythGame(), _pos); }

void MythGetRewardBoxMediator::enterWithData(const MythChoice& data) {
  _pos = GridPos::of(data.pos);
  if (!element()) return close();
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &MythGetRewardBoxMediator::refreshRewardView);
  setText("main.title", text("MYTH_CHOOESE_BOX_TITLE"));
  refreshRewardView();
  showAfterSheet("main.panel_box");
}

// The record holds an entry for each opened box, so its size is the number opened; with three
// boxes, the third entry makes this true. Callers must have checked element() for null.
bool MythGetRewardBoxMediator::isAllBoxOpened() const {
  return static_cast<std::int64_t>(element()->record()["boxes"].size()) >=
         element()->getStateEffect()["boxes"].integer();
}

// Rebuilds the whole panel from the record, on entry, after each sync of the player and after an
// opened box. It can therefore run several times for one change and must bear that.
void MythGetRewardBoxMediator::refreshRewardView() {
  if (!element()) return;
  const Value& effect = element()->getStateEffect();
  const Value& boxes = element()->record()["boxes"];
  const std::int64_t price = effect["cost"]["amount"].integer();
  setText("main.desc", text(effect["title"].view()));
  Node& panel = child("main.panel_box");
  panel.removeChildren();
  for (int place = 1; place <= effect["boxes"].integer(); ++place) {
    Node& box = panel.add(child("box").clone());
    // Opened boxes are keyed by their place as text, starting at "1". A map under that key means
    // opened: the picture turns gray and pale, the price disappears and the rewards are filled in.
    const Value& opened = boxes[std::to_string(place)];
    box.child<Sprite>("picture").setPicture(Pictures::icon("gift", 120));
    box.child("picture").setGray(opened.isMap()).setOpacity(opened.isMap() ? 120 : 255);
    box.child("cost").setVisible(!opened.isMap() && price > 0);
    box.child<Label>("cost.num").setText(std::to_string(price));
    GameStyle::setCostText(box.child<Label>("cost.num"), world().get<Bag>().count(CurrencyIdKind::kDiamond) >= price);
    get<IconFactory>().fill(box.child("rewards"), readFields<Rewards>(opened["rewards"]), {.size = 64});
    onTap(box, [this, place] { onTouchItem(place); });
  }
  // The order of the two tests matters: _closing is set only once all boxes are open. Later
  // refreshes then find it set and return, so the farewell below is scheduled a single time.
  if (!isAllBoxOpened() || std::exchange(_closing, true)) return;
  after(1.2f, [this] {
    showTip(text("MYTH_ALLBOX_OPENED_TIP"));
    // The emptied element leaves its cell through an action of its own, sent at once, before the
    // popup closes.
    _system.actions().add(ActionType::kClearElmType, _pos);
    _system.actions().syncActions();
    close();
  });
}

void MythGetRewardBoxMediator::onTouchItem(int place) {
  if (!element()) return close();  // emptied with another device
  if (element()->record()["boxes"].has(std::to_string(place))) return showTip(text("MYTH_BOX_CANT_OPEN_TIP"));
  // A box with a price of 0 passes even when the player holds no diamonds, since 0 < 0 is false.
  if (world().get<Bag>().count(CurrencyIdKind::kDiamond) < element()->getStateEffect()["cost"]["amount"].integer())
    return askForDiamonds(*this);
  _system.actions().add(ActionType::kTakeBoxType, _pos, Value::map({{"index", place}}));
  // The box is drawn as opened when the answer is there, not at the tap, because its rewards come
  // from the record.
  _system.actions().syncActions(bind([this](const Value&) {
    refreshRewardView();
    get<Audio>().play("se_ty_box");
  }));
}

// --- up again

void MythChooseReviveMediator::enterWithData() {
  // Diamonds bought while this popup is open arrive with a sync, and the prices have to be
  // coloured anew.
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &MythChooseReviveMediator::refresh);
  // Giving up ends here: giveUp() asks, quitGame() sends the request, and this event closes the
  // popup.
  mapEvent(EVT_MYTH_QUIT_GAME_SUCC, [this](const Value&) { close(); });
  setText("main.title", text("MYTH_REVIVE_HERO_NEW_TITLE"));
  refresh();
  showAfterSheet("main.list");
}

void MythChooseReviveMediator::refresh() {
  const std::int64_t held = world().get<Bag>().count(CurrencyIdKind::kDiamond);
  setText("main.desc", text("MYTH_REVIVE_HERO_NEW_DESC", Value::map({{"num", held}})));
  const Value& options = world().config().constant("Myth_ReviveConfig");
  const auto used = static_cast<std::size_t>(_system.getMythGame().getMythPlayer().getReviveTimes());
  Node& list = child("main.list");
  list.removeChildren();
  for (int type = 0; type <= 2; ++type) {
    // Type 0 is giving up and has no entry in the config, so entry 0 belongs to type 1. The empty
    // Value gives type 0 no prices, hence a price of 0, which leads its tap to giveUp().
    const Value& option = type == 0 ? Value() : options.at(static_cast<std::size_t>(type) - 1);
    const Value& prices = option["price"];
    // The price rises with the revivals already used and stays at the last entry after that. With
    // the prices 10, 20 and 30, the first revival costs 10, and after five the index min(5, 2) = 2
    // gives 30.
    const std::int64_t price = prices.empty() ? 0 : prices.at(std::min(used, prices.size() - 1)).integer();
    Node& cell = list.add(child("cell").clone());
    cell.child<Sprite>("picture").setPicture(Pictures::icon(type == 0 ? "img_myth_door_guan" : "ico_myth_iron", 84));
    cell.child<Label>("text").setText(
        text(type == 0 ? "MYTH_REVIVE_CELL_TEXT1" : "MYTH_REVIVE_CELL_TEXT2", Value::map({{"num", option["hero"]}})));
    const double dust = option["growPoint"].number();
    cell.child("perks_text").setVisible(dust > 0);
    cell.child<Label>("perks_text").setText(text("MYTH_REVIVE_ADD_PERKS_TEXT", Value::map({{"num", dust}})));
    cell.child("diamond_node").setVisible(price > 0);
    cell.child<Label>("diamond_node.need_cost").setText(std::to_string(price));
    GameStyle::setCostText(cell.child<Label>("diamond_node.need_cost"), held >= price);
    Button& button = cell.child<Button>("btn");
    button.setText(text("MYTH_NEW_REVIVE_BTN_TEXT" + std::to_string(type + 1)));
    onTap(button, [this, type, option, price] { price == 0 ? giveUp() : choose(type, option, price); });
  }
}

// Quitting ends the run, so the request goes out only after the player has confirmed it.
void MythChooseReviveMediator::giveUp() {
  popup(kMythCommonNoticeView, {.title = text("MYTH_NEW_TIP1"),
                                .showStr = text("MYTH_NOTICE_FAIL_REVIVE"),
                                .surBtnName = text("MYTH_GAME_SURE"),
                                .cancelBtnName = text("MYTH_GAME_CANCEL"),
                                .sureBtnCallback = bind([this] { _system.quitGame(); })});
}

void MythChooseReviveMediator::choose(int type, const Value& option, std::int64_t price) {
  // Checked before the heroes are picked, so that nobody goes through the whole list for a revival
  // he can't pay.
  if (world().get<Bag>().count(CurrencyIdKind::kDiamond) < price) return askForDiamonds(*this);
  popup(kMythReviveView, {.reviveNum = static_cast<int>(option["hero"].integer()), .type = type}, [this](const None&) {
    if (!_system.getMythGame().getDie()) close();  // otherwise the choice is still to be made
  });
}

// Lists all heroes of the player and lets him mark as many as the option allows. Taps change only
// _chosen; the request goes out with the button, and the popup closes when the success event
// arrives.
void MythReviveViewMediator::enterWithData(const MythRevive& data) {
  _data = data;
  for (const auto& [id, hero] : world().get<HeroList>().getHeros()) _heroes.push_back(hero.get());
  // Higher rarity comes first, and among equals the stronger hero. onClickSure() sends the ids in
  // this order too.
  std::stable_sort(_heroes.begin(), _heroes.end(), [](const Hero* a, const Hero* b) {
    return a->getRareity() != b->getRareity() ? a->getRareity() > b->getRareity() : a->getCombat() > b->getCombat();
  });
  Node& list = view().child<ScrollView>("main.list").content();
  for (const Hero* hero : _heroes) fill(list.add(child("onecell").clone()), *hero);
  onTap("main.sureBtn", &MythReviveViewMediator::onClickSure);
  mapEvent(EVT_MYTH_REVIVE_SUCC, [this](const Value&) {
    showTip(text("MYTH_NEW_REVIVE_HERO_SUCC"));
    close();
  });
  refresh();
}

// Finds the fighter who stands for one of the player's heroes, by the InheritHero of his config.
// Null means that the hero hasn't joined this run, which leaves him unlocked.
const MythFighter* MythReviveViewMediator::fighterOf(const Hero& hero) const {
  for (const auto& [id, fighter] : _system.getMythGame().getMythPlayer().getFighterBook().getFightersMap())
    if (fighter->getConfig()["InheritHero"].view() == hero.getId()) return fighter.get();
  return nullptr;
}

/// Whoever stands needs no iron, and the lead gets up by himself.
bool MythReviveViewMediator::isLocked(const Hero& hero) const {
  const MythFighter* fighter = fighterOf(hero);
  return fighter && (fighter->getHp() > 0 || fighter->getIsChief());
}

// Locked heroes can't be marked, so the limit is the smaller of the two numbers: with three
// revivals and two free heroes it is 2. Without this, the title would ask for a third hero who
// doesn't exist.
int MythReviveViewMediator::limit() const {
  const auto free =
      std::count_if(_heroes.begin(), _heroes.end(), [this](const Hero* hero) { return !isLocked(*hero); });
  return std::min(static_cast<int>(free), _data.reviveNum);
}

bool MythReviveViewMediator::isChosen(const std::string& id) const {
  return std::find(_chosen.begin(), _chosen.end(), id) != _chosen.end();
}

void MythReviveViewMediator::fill(Node& cell, const Hero& hero) {
  Node& place = cell.child("figure");
  // Figure, texts and tap handler are made on the first call for a cell. Later calls, one for each
  // accepted tap, find the figure there and go straight to the marks below.
  if (place.children().empty()) {
    place.make<Figure>(hero.getModelId(), 0.69f).setTouchable(false);
    cell.child<Label>("rare").setText(text("Rarity_" + std::to_string(hero.getRareity())));
    cell.child<Label>("info.name").setText(text(hero.getConfig()["Name"].view()));
    cell.child<Label>("info.numbers.fight_num")
        .setText(GameStyle::amountText(static_cast<std::int64_t>(hero.getCombat())));
    GameStyle::setQualityText(cell.child<Label>("info.name"), get<HeroSystem>().getHeroName(hero.getId()).colorIndex);
    showStars(cell.child("info.numbers.panel_star"), hero.getStar(), hero.getStar(), 11);
    onTap(cell, [this, &hero, &cell] { onTouchHero(hero, cell); });
  }
  const bool chosen = isChosen(hero.getId()), locked = isLocked(hero);
  const MythFighter* fighter = fighterOf(hero);
  cell.child("img_mask").setVisible(locked);
  cell.child("img_select").setVisible(chosen);
  // An unlocked hero with a fighter is one who has fallen in this run, and he bears this mark
  // until he is chosen. Heroes who never joined have no fighter and don't get it.
  cell.child("img_hp0").setVisible(!chosen && !locked && fighter);
  cell.child<Panel>("info").setLook(chosen ? "lit flat" : "night flat");
}

void MythReviveViewMediator::refresh() {
  // Counts down with each hero marked and never goes below 0, at which point the other text
  // appears.
  const int left = std::max(0, limit() - static_cast<int>(_chosen.size()));
  setText("main.title.text", text(left > 0 ? "MYTH_REVIVE_CAN_CHOOSE_TEXT" : "MYTH_REVIVE_CAN_CHOOSE_TEXT1",
                                  Value::map({{"num", left}, {"max", _data.reviveNum}})));
}

void MythReviveViewMediator::onTouchHero(const Hero& hero, Node& cell) {
  const bool chosen = isChosen(hero.getId());
  // A hero who is already chosen skips this test, or a full choice could never be undone.
  if (!chosen && static_cast<int>(_chosen.size()) >= limit()) return showTip(text("MYTH_CUE_HERO_CANT_CHOOSE_TIP1"));
  if (isLocked(hero)) return showTip(text("MYTH_CUE_HERO_CANT_CHOOSE_TIP"));
  if (chosen)
    std::erase(_chosen, hero.getId());
  else
    _chosen.push_back(hero.getId()), get<Audio>().play("Se_Click_Common_Selected");
  // One tap changes one cell and the count in the title, so the rest of the list is left as it is.
  fill(cell, hero);
  refresh();
  if (fighterOf(hero)) showTip(text(chosen ? "MYTH_CHOOSE_DIE_HERO_TIP2" : "MYTH_CHOOSE_DIE_HERO_TIP1"));
}

void MythReviveViewMediator::onClickSure() {
  // Walks through _heroes and not _chosen, so the request follows the order of the list and not
  // that of the taps.
  auto revive = bind([this] {
    std::vector<std::string> inOrder;
    for (const Hero* hero : _heroes)
      if (isChosen(hero->getId())) inOrder.push_back(hero->getId());
    _system.revive(_data.type, inOrder);
  });
  // A full choice is sent at once. With fewer heroes than possible, even none, the player is first
  // asked whether he wants to go on, and agreeing runs the same request.
  if (static_cast<int>(_chosen.size()) >= limit()) return revive();
  popup(kMythCommonNoticeView, {.title = text("MYTH_NEW_TIP1"),
                                .showStr = text("MYTH_CAN_CHOOSE_HERO_CONTINUE"),
                                .surBtnName = text("MYTH_GAME_SURE"),
                                .cancelBtnName = text("MYTH_GAME_CANCEL"),
                                .sureBtnCallback = revive});
}

}  // namespace qel
