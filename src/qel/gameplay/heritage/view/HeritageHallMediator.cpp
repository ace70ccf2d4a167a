/*
 * Draws one hall: its slots, the card of its skill and the sums of its attributes. enterWithData
 * sets what stays the same and connects the taps, then refresh draws what can change, again at
 * each synchronization and when the view resumes. Rows of slots are made once and repainted in
 * place, whereas the attribute rows are rebuilt every time. From here the player reaches the
 * popups for the skill, the team and a mask, and the list of masks for a slot.
 */
#include "qel/gameplay/heritage/view/HeritageHallMediator.h"

#include <algorithm>
#include <map>

#include "engine/widgets/Cell.h"
#include "engine/widgets/Cutout.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/DevelopSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/develop/model/bag/Item.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/team/Team.h"
#include "qel/gameplay/heritage/view/HeritagePopups.h"
#include "story/StoryAgent.h"
#include "story/StoryDirector.h"

namespace qel {

void HeritageHallMediator::enterWithData(const OpenHall& data) {
  _hallId = data.hallId;
  // hall() dereferences its lookup unchecked, so a missing hall has to end the method here, before
  // any handler or event is connected. The dismissal itself is put off until this method has
  // returned.
  if (!get<HeritageSystem>().getHallById(_hallId)) return after(0, [this] { dismiss(); });
  showTopInfo(*this, hall().getHallName(), {CurrencyIdKind::kPower, CurrencyIdKind::kDiamond, CurrencyIdKind::kGold});
  view().child<Cutout>("house").setCutout(hallPicture(hall()));
  onTap("card.skill", [this] { popup(kHeritageBoundTipView, {_hallId}); });
  onTap("card.btn_team", &HeritageHallMediator::showTeam);
  setText("card.desc", text(hall().getHallDesc()));
  std::string friends;
  for (const std::string& hero : hall().getHeroList())
    friends += (friends.empty() ? "" : ", ") + get<HeroSystem>().getHeroName(hero).name;
  // Only the first flag of the skill is named; a skill without flags asks for the name of an empty
  // one.
  setText("note.text",
          text("Heritage_Friends",
               Value::map({{"flag", get<HeritageSystem>().getFlagName(
                                        hall().getSkill().getTag().empty() ? "" : hall().getSkill().getTag().front())},
                           {"names", friends}})));
  showWhileHeld("card.btn_info", "note");
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeritageHallMediator::refresh);
  refresh();
  setClickEnv("heritageHallView.hallSkill_btn", "card.skill");
}

// Something may have changed in a view opened from here, so the hall is drawn again first. The
// guide starts only if the skill can be unlocked and the bag covers its cost, so it never leads to
// a step the player can't pay for.
void HeritageHallMediator::resumeWithData(const Payload&) {
  refresh();
  if (hall().getSkill().getStatus() == HeritageSkillState::kCanUnLock &&
      world().get<Bag>().covers(hall().getSkill().getCost()))
    get<StoryDirector>().getGuideAgent().trigger({"heritageSkillGuide"});
}

void HeritageHallMediator::refresh() {
  const auto& slots = hall().getSlotList();
  // A slot is tied to its row by its index alone, so the order of the slots must stay the same
  // between calls.
  for (std::size_t i = 0; i < slots.size(); ++i) showSlot(i, *slots[i]);
  showSkill();
  showAttributes();
}

void HeritageHallMediator::showSlot(std::size_t place, const HeritageSlotModel& slot) {
  Node& row = child("slots");
  const HallSlot where{_hallId, slot.getId()};
  // Slots come in rising order, so a missing row is always the next one to append, and it lands at
  // place. The taps are connected only when the row is made; otherwise each refresh would add them
  // again.
  if (row.children().size() <= place) {
    Node& added = row.add(child("slot").clone()).setVisible(true).setName(slot.getId());
    // The slot is captured by reference, so that the tap sees the mask it holds at that moment: an
    // empty slot opens the list, a filled one its details. The slot model must therefore live as
    // long as the row.
    onTap(added.child("role"), [this, where, &slot] {
      slot.getCurHeroId().empty() ? push(kHeritageHeroListView, where) : popup(kHeritageInfoTipView, where);
    });
    onTap(added.child("strip"), [this, where] { push(kHeritageHeroListView, where); });
    if (place == 1) setClickEnv("heritageHallView.hall_btn", added.child("role"));
    showFace(added.child("role.face"), slot.getHeroId());
  }
  Node& shown = *row.children()[place];
  // Null while the slot is empty; the face is then dimmed to an opacity of 90 and the plus is
  // shown.
  const HeritageHero* mask = slot.getCurHero();
  shown.child<Panel>("role.paper").setLook(mask ? "lit flat" : "night flat");
  shown.child("role.face").setOpacity(mask ? 255 : 90);
  paintMask(shown.child("role.face"), mask);
  shown.child("role.plus").setVisible(!mask);
  shown.child("role.new").setVisible(get<HeritageSystem>().hasNewOpenTagBySlot(_hallId, slot.getId()));
  shown.child("role.news").setVisible(get<HeritageSystem>().hasRedPointBySlot(_hallId, slot.getId()));
  shown.child<Label>("tag.mask").setText(maskKind(world(), mask));
  shown.child<Label>("strip.title").setText(get<HeroSystem>().getHeroName(slot.getHeroId()).name);
}

void HeritageHallMediator::showSkill() {
  const HeritageHallSkill& skill = hall().getSkill();
  const HeritageSkillState state = skill.getStatus();
  Cell& cell = view().child<Cell>("card.skill.item");
  cell.setIcon(skill.getId());
  cell.setQuality(5);
  cell.setLocked(state == HeritageSkillState::kLock);
  // The tap belongs to the whole card.skill, so the cell inside it takes no touches.
  cell.setTouchable(false);
  setText("card.skill.title", skill.getName());
  const Bag& bag = world().get<Bag>();
  // Holds an item the bag is short of, with the amount still lacking, or nothing if the cost is
  // covered.
  const std::optional<Amount> missing = bag.shortage(skill.getCost());
  const bool ready = get<HeritageSystem>().hasActiveSkillRedPoint(_hallId);
  // Locked and active skills have their own texts. What remains can be learnt, and then the first
  // question is whether an item is missing. With 3 in the bag and 2 lacking, the text says 3 of 5.
  std::string level;
  if (state == HeritageSkillState::kLock)
    level = text("Strenghten_SkillText4");
  else if (state == HeritageSkillState::kActive)
    level = text("Sect_Text_32", Value::map({{"level", skill.getLevel()}}));
  else if (missing)
    level = text("Heritage_LearnNeeds", Value::map({{"name", Item(world(), missing->id).getName()},
                                                    {"num", bag.count(missing->id)},
                                                    {"need", bag.count(missing->id) + missing->amount}}));
  else
    level = text("Heritage_CanLearn");
  setText("card.skill.level", level);
  label("card.skill.level").setStyle(Skin::text(ready ? "small gold left" : "small quiet left"));
  child("card.skill.news").setVisible(ready);
}

/// Shows the sums of what all masks give, with their bonuses.
void HeritageHallMediator::showAttributes() {
  // The key starts with the order of the type, so the map yields the rows sorted for display; the
  // type itself comes second and keeps two types of equal order apart.
  std::map<std::pair<int, std::string>, double> sums;
  // Empty slots and masks without attributes add nothing. Each number is raised by its own slot's
  // rate before it is summed: 100 at a rate of 0.2 and 50 at a rate of 0 make 170.
  for (const auto& slot : hall().getSlotList())
    if (const HeritageHero* mask = slot->getCurHero())
      if (const auto given = mask->getAttrConfig())
        for (const auto& attr : given->attrList)
          sums[{HeroAttrTypeConfig::getAttributeOrderType(attr.attrType), attr.attrType}] +=
              attr.attrNum * (1 + slot->getSubRate());
  Node& row = child("card.attributes");
  // refresh calls this many times, so the old rows must go first or they would pile up.
  row.removeChildren();
  for (const auto& [type, sum] : sums) {
    const auto shown = HeroAttrTypeConfig::changeAttrForShow(world().strings(), type.second, sum);
    Node& entry = row.add(child("attribute").clone()).setVisible(true);
    entry.child<Label>("name").setText(shown.name);
    entry.child<Label>("number").setText("+" + shown.number);
  }
  setText("card.value", GameStyle::amountText(static_cast<std::int64_t>(hall().getTotalValue())));
}

/// Shows which heroes of the main team the skills of all halls help.
void HeritageHallMediator::showTeam() {
  std::vector<std::string> heroes;
  const Team& main = get<DevelopSystem>().getTeamBook().activeTeam(TeamType::kMain);
  // Places count from 1 to 9. Empty ones are skipped, so the list holds only real ids and may be
  // shorter than 9.
  for (int place = 1; place <= 9; ++place)
    if (const std::string& hero = main.getMemberHeroId(place); !hero.empty()) heroes.push_back(hero);
  popup(kHeritageTeamActiveTipView, heritageTeam(world(), std::move(heroes)));
}

}  // namespace qel
