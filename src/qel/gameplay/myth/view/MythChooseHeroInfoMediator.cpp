/*
 * Shows the details of one configured fighter and lets the player confirm him. `enterWithData`
 * looks up the fighter's row and the player's own hero behind it, which may be null, and passes
 * them to `showSkills` and `showInheritance`. The confirm button only sends an event and closes,
 * so the popup that opened this one has to remember which hero was meant. Taps on the figure play
 * its movements in turn, independently of the rest.
 */
#include "qel/gameplay/myth/view/MythChooseHeroInfoMediator.h"

#include <algorithm>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/common/StarRow.h"
#include "qel/gameplay/develop/HeroSoulSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/PrototypeFactory.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/develop/model/skill/SkillPrototype.h"
#include "qel/gameplay/develop/model/skill/SkillRow.h"
#include "qel/gameplay/develop/model/soul/HeroSoulBag.h"
#include "qel/gameplay/develop/model/soul/HeroSoulSlot.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/myth/controller/MythSystem.h"
#include "qel/gameplay/myth/model/MythEnemyRow.h"
#include "qel/utils/Audio.h"

namespace qel {
namespace {

/// The souls that a hero wears: those for his talent and rage first, those that help the whole team last.
std::vector<const HeroSoulItem*> soulsOf(World& world, const Hero& hero) {
  // A slot whose id finds no soul in the bag is skipped, so the result can be shorter than the
  // slot array, or empty.
  std::vector<const HeroSoulItem*> souls;
  for (const auto& slot : hero.getSoulSlotArray())
    if (const HeroSoulItem* soul = world.get<HeroSoulBag>().getSoulById(slot->getSoulId())) souls.push_back(soul);
  // Kinds that aren't named here get 3, between rage and halo. Slots with halo, another kind, rage
  // and talent come out as talent, rage, the other kind, halo.
  const auto rank = [](const HeroSoulItem* soul) {
    const std::string_view kind = soul->getConfig()["Type"].view();
    return kind == HeroSoulType::kTalent ? 1 : kind == HeroSoulType::kAnger ? 2 : kind == HeroSoulType::kHalo ? 4 : 3;
  };
  // The stable sort keeps souls of equal rank in the order of their slots.
  std::ranges::stable_sort(souls, [&](const auto* a, const auto* b) { return rank(a) < rank(b); });
  return souls;
}

}  // namespace

void MythChooseHeroInfoMediator::enterWithData(const MythHeroInfo& data) {
  const MythEnemyRow& row = world().config().row<MythEnemyRow>(data.heroId);
  const Hero* own = world().get<HeroList>().getHeroById(row.inheritHero);
  _figure = &child("main.hero").make<Figure>(row.battleModel, 1.3f);
  _figure->play("stand", true);
  onTap("main.herotouch", &MythChooseHeroInfoMediator::playNextMovement);
  setText("main.sheet.names.heroName", text(row.name));
  view().child<Sprite>("main.sheet.names.heroType").setPicture(Pictures::icon(row.type, 32));
  setText("main.sheet.names.rare", text("Rarity_" + std::to_string(row.rarity)));
  // A combat value of 0 means that there is none to show, and its part of the sheet is hidden.
  child("main.sheet.combat").setVisible(data.combat > 0);
  setText("main.sheet.combat.num", GameStyle::amountText(static_cast<std::int64_t>(data.combat)));
  // Without an own hero the star count is 0, which hides the row of stars.
  const int star = own ? own->getStar() : 0;
  child("main.sheet.stars").setVisible(star > 0);
  if (star > 0) showStars(child("main.sheet.stars"), star, star, 22);
  showSkills(row);
  showInheritance(own);
  // This has to follow `showInheritance`, because both write to the same label and the later text
  // replaces the earlier one.
  if (!data.bNotRecruit && isTeamStronger(data.combat)) setText("main.sheet.inherit", text("Myth_Spare"));
  Button& sure = view().child<Button>("main.sheet.sureBtn");
  // A fighter who can't be recruited still gets the button if the caller gave a caption in `move`.
  // Without one the popup is for reading only.
  sure.setVisible(!data.bNotRecruit || !data.move.empty());
  if (!data.move.empty()) setText("main.sheet.sureBtn", data.move);
  // The event carries no hero. It goes out before the closing, so that the hero list can mark the
  // hero as joining before it handles the end of this popup.
  onTap(sure, [this] {
    dispatch(EVT_MYTH_CHOOSE_HERO_INDEX);
    close();
  });
  if (!row.inheritFlags.empty()) get<Audio>().play("voice_" + row.inheritFlags + "_a1");
}

/// Whether the team is full, and everybody in it is stronger.
bool MythChooseHeroInfoMediator::isTeamStronger(double combat) const {
  // The size has to be checked besides the fighters: five stronger fighters leave a place free,
  // and `all_of` would be true even for an empty team. Equal combat doesn't count as stronger, and
  // a place whose fighter isn't in the book makes the result false. An unknown combat of 0 is
  // never compared.
  constexpr std::size_t kStage = 6;
  MythPlayer& player = get<MythSystem>().getMythGame().getMythPlayer();
  const auto& team = player.getTeam().getPlaces();
  return combat > 0 && team.size() == kStage && std::ranges::all_of(team, [&](const auto& place) {
           const MythFighter* fighter = player.getFighterBook().getFighterById(place.second);
           return fighter && fighter->getCombat() > combat;
         });
}

/// Shows the active skills. A fighter with a hero of the player's behind him has the skills of that hero.
void MythChooseHeroInfoMediator::showSkills(const MythEnemyRow& row) {
  // The skills come from one of two sources. Without a hero to inherit from they are read from the
  // fighter's row and explained while an icon is held; otherwise they come from the hero's display
  // data, and a tap opens the skill popup.
  Node& list = child("main.sheet.skills");
  const std::string& hero = row.inheritHero;
  const auto add = [&](std::string_view id) -> Node& {
    auto& icon = list.make<Sprite>(Pictures::icon(id, 58));
    icon.setSize({58, 58});
    return icon;
  };
  if (hero.empty()) {
    // The awakened skill is known only for a fighter who is already in the book. Anybody else is
    // shown with the plain one.
    const MythFighter* known = get<MythSystem>().getMythGame().getMythPlayer().getFighterBook().getFighterById(row.id);
    const bool awakened = known && known->getInheritInfo()["awakenUnique"].boolean();
    std::vector<std::string> ids{awakened ? row.uniqueAwakenSkill : row.uniqueSkill};
    ids.insert(ids.end(), row.skill.begin(), row.skill.end());
    for (const std::string& id : ids) {
      // Ids without a skill row are left out before a prototype is requested for them.
      if (!world().config().find<SkillRow>(id)) continue;
      const SkillPrototype& skill = world().get<PrototypeFactory>().getSkillPrototype(id);
      showTipWhileHeld(add(id), text("Myth_SKILL_NAME_TIP", Value::map({{"name", skill.getName()}})),
                       text("Myth_SKILL_TIP", Value::map({{"desc", skill.getDesc(1)}})));
    }
    return;
  }
  std::vector<SkillIcon> skills = get<HeroSystem>().getHeroShowData(hero).skills;
  // Passive skills go before `slots` is filled, so that an icon and its slot share the same index.
  std::erase_if(skills,
                [this](const SkillIcon& skill) { return world().config().row<SkillRow>(skill.id).type == "PASSIVE"; });
  std::vector<std::string> slots;
  for (const SkillIcon& skill : skills) slots.push_back(skill.slotId);
  // The popup counts from 1, so the second icon, with `i` = 1, passes 2. The handler outlives this
  // method and therefore holds its own copies of the hero id and the slots.
  for (std::size_t i = 0; i < skills.size(); ++i)
    onTap(add(skills[i].id), [this, hero, slots, i] {
      popup(kSkillShowTipView, {hero, slots, static_cast<int>(i) + 1});
    });
}

void MythChooseHeroInfoMediator::showTipWhileHeld(Node& icon, const std::string& name, const std::string& words) {
  // All icons share one tip node, so each press writes its own texts into it.
  whilePressed(icon, [this, name, words](bool pressed) {
    child("main.skillTip").setVisible(pressed);
    setText("main.skillTip.name", name);
    setRichText("main.skillTip.desc", words);
  });
}

/// Shows what the fighter inherits from the player's own hero, or that the player doesn't have this hero.
void MythChooseHeroInfoMediator::showInheritance(const Hero* own) {
  MythGame& game = get<MythSystem>().getMythGame();
  std::string told;
  if (own) {
    const auto percent = [this](double share) {
      return text("MYTH_COMMON_INHERIT_RATE", Value::map({{"rate", numberText(share * 100)}}));
    };
    // The rate of the map and the perk of the team are added up, and they count only while a game
    // is open. A map rate of 0.3 and a perk of 0.05 are shown as 35.
    if (game.isOpen()) {
      const double perk = game.getMythPlayer().getEffect()["TEAM"]["features"]["inherit"].number();
      const double rate = MythMap(world(), game.getMapId()).getInherit() + perk;
      told = text("MYTH_COMMON_INHERIT_STR", Value::map({{"rate", percent(rate)}})) + "\n";
    }
    // The table is indexed by the star count itself: entry 0 is for no stars, and there must be an
    // entry for the highest count.
    const Value& stars = world().config().constant("Myth_StarInherit");
    told += text("MYTH_STAR_INHERIT_STR",
                 Value::map({{"rate", percent(stars.at(static_cast<std::size_t>(own->getStar())).number())},
                             {"level", own->getStar()}}));
  }
  // Without an own hero the list stays empty, so the loop is skipped and the text about missing
  // souls is added below.
  const auto souls = own ? soulsOf(world(), *own) : std::vector<const HeroSoulItem*>();
  for (const HeroSoulItem* soul : souls) {
    const int level = soul->getAttrLevel();
    // The icon's built-in tip is off, because holding the icon shows the tip of this popup
    // instead.
    Node& icon = child("main.sheet.souls")
                     .add(get<IconFactory>().createRewardIcon(
                         {.type = RewardType::kHeroSoul, .code = soul->getId(), .amount = level},
                         {.showAmount = false, .tips = false, .size = 52}));
    const std::string does = get<HeroSoulSystem>().getSoulTypeName(soul->getConfig()["Type"].view()) + "<br/>" +
                             soul->getSkill().getDesc(level);
    showTipWhileHeld(
        icon, text("MYTH_CHOOSE_HERO_SOUL_NAME1", Value::map({{"name", soul->getName()}, {"level", level}})), does);
  }
  // This assignment has to come before the line about souls is appended, or it would wipe that
  // line out. A player without the hero sees both texts.
  if (!own) told = text("Myth_No_Hero_Text2");
  if (souls.empty()) told += "\n" + text("Myth_No_Hero_Text1");
  setText("main.sheet.inherit", told);
}

/// Each tap plays the next movement, once the last one has ended.
void MythChooseHeroInfoMediator::playNextMovement() {
  if (_isMoving) return;
  constexpr const char* kMovements[] = {"unique", "skill1", "skill2", "skill3"};
  // The index moves on when a movement ends, not when it is tapped. After "skill3", at index 3, (3
  // + 1) % 4 leads back to "unique".
  _isMoving = true;
  _figure->play(kMovements[_movement]);
  _ended = _figure->onEnd([this] {
    _isMoving = false;
    _movement = (_movement + 1) % 4;
    // The connection is dropped after each movement, since the next tap makes a new one.
    _ended = {};
  });
}

}  // namespace qel
