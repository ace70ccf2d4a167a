/*
 * Lets the player look through a hero's four pieces and switch between the pages that improve the
 * chosen one. enterWithData settles page type, hero and place in that order, since the search for
 * a hero depends on the type and the search for a piece on both. From then on _type, _heroId and
 * _place decide what is shown, and piece() looks the piece up anew at each call. Taps change
 * _place through choose or _type through showTab, and both call refresh, which redraws the
 * screen's own parts. The page in "card.page" is a separate view that reads the piece through
 * EquipPageHost.
 */
#include "qel/gameplay/equip/view/EquipMediator.h"

#include <algorithm>
#include <array>

#include "engine/Pictures.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Panel.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/AttrIcon.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/EquipSystem.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/develop/model/equip/EquipGrowth.h"
#include "qel/gameplay/develop/model/equip/EquipRefineSlot.h"
#include "qel/gameplay/develop/model/equip/HeroEquip.h"
#include "qel/gameplay/develop/model/unlock/SystemKeeper.h"
#include "qel/gameplay/equip/view/EquipBaseShowWidget.h"
#include "qel/utils/Movements.h"

namespace qel {
namespace {

using Type = EquipViewType;

// Places run from 1 to this number and match the children "equip1" to "equip4".
constexpr int kPieces = 4;
struct PageTab {
  Type type;
  const char* caption;
  // The row of "UnlockSystem" that opens the page; "" for one that is open with the screen.
  const char* function;
};
// The order here is the order of the tabs, and a tab's tag is its index plus one.
constexpr std::array kTabs = {
    PageTab{Type::kLevel, "Equip_Tab_Level", ""},
    PageTab{Type::kStar, "Equip_Tab_Star", ""},
    PageTab{Type::kRefine, "Equip_Tab_Refine", "Equip_Refine"},
    PageTab{Type::kEvolve, "Equip_Tab_Evolve", "Hero_Relation"},
};

// Tags count from 1: kRefine has index 2 and so tag 3. An unknown type gets tag 1, so index tag -
// 1 always lies within kTabs.
int tagOf(Type type) {
  const auto found = std::ranges::find_if(kTabs, [&](const PageTab& tab) { return tab.type == type; });
  return found == kTabs.end() ? 1 : static_cast<int>(found - kTabs.begin()) + 1;
}

}  // namespace

void EquipMediator::enterWithData(const OpenEquip& data) {
  // The number in the link may match no page; going through tagOf turns such a value into the
  // first one, kLevel.
  _type = kTabs[static_cast<std::size_t>(tagOf(static_cast<Type>(data.tabType)) - 1)].type;
  _heroId = get<HeroSystem>().hasHero(data.id) ? data.id : heroNearestToStep();
  // Without a hero there is no piece to show, so nothing below may run.
  if (_heroId.empty()) return after(0, [this] { dismiss(); });
  // A place above the last is clamped, so 7 becomes 4; zero or less means that the link names none
  // and the screen picks one.
  _place = data.equipIndex > 0 ? std::min(data.equipIndex, kPieces) : pieceNearestToStep();
  _show = &bindWidget<EquipBaseShowWidget>("table");
  bindWidget<TopInfoWidget>("purse", {.currencyInfo = {std::string(CurrencyIdKind::kGold)}});
  onTap("btn_back", [this] { dismiss(); });
  for (int place = 1; place <= kPieces; ++place)
    onTap("equip" + std::to_string(place), [this, place] { choose(place); });
  onTap("btn_casting", [this] { openLink("view://RecruitEquipView&viewType=push"); });
  onTap("notes", [this] { openTab(Type::kRefine); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &EquipMediator::refresh);

  std::vector<TabItem> tabs;
  // The lock text is read once, here, while the red point asks again for whichever piece is chosen
  // at that moment.
  for (const PageTab& tab : kTabs)
    tabs.push_back({.tabText = text(tab.caption),
                    .picture = {},
                    .lock = whyClosed(tab.type),
                    .redPointFunc = [=, this] { return whyClosed(tab.type).empty() && canImprove(tab.type, piece()); },
                    .btnDatas = {}});
  // A link to a locked page explains itself with a tip, and the first tab is selected instead.
  if (const std::string closed = whyClosed(_type); !closed.empty()) showTip(closed);
  _tabs = &bindWidget<TabBtnWidget>("tabs", {.btnDatas = std::move(tabs),
                                             .onClickTab = [this](int tab) { showTab(kTabs[tab - 1].type); },
                                             .selected = whyClosed(_type).empty() ? tagOf(_type) : 1,
                                             .ignoreRedSelectState = true});
  refresh();
}

void EquipMediator::didFinishLaunching() { notifyWaiting("enter_equipLevel_view"); }

void EquipMediator::resumeWithData(const Payload&) { refresh(); }

// The lookup is dereferenced unchecked, so _heroId and _place must be settled before anyone calls
// this.
const HeroEquip& EquipMediator::piece() const { return *get<EquipSystem>().getEquipByPos(_heroId, _place); }

/// The hero whose pieces are nearest to their next step; of several the strongest.
std::string EquipMediator::heroNearestToStep() const {
  std::string best;
  // Pairs compare distance first, then negated combat: {0, -500} beats {0, -300}, which beats {1,
  // -900}. The starting value means nothing, so best.empty() lets the first piece in.
  std::pair<int, double> least;
  for (const auto& [id, hero] : get<HeroSystem>().getHeros())
    for (const auto& piece : hero->getEquips())
      if (const std::pair now{distanceToStep(*piece), -hero->getCombat()}; best.empty() || now < least) {
        best = id;
        least = now;
      }
  // Stays empty when no hero has a piece, which makes enterWithData dismiss the screen.
  return best;
}

// Needs _heroId and _type set, and a hero with at least one piece. On a tie the first in the list
// wins.
int EquipMediator::pieceNearestToStep() const {
  const auto steps = [this](const auto& piece) { return distanceToStep(*piece); };
  return (*std::ranges::min_element(get<HeroSystem>().getHeroById(_heroId)->getEquips(), {}, steps))->getIndex();
}

/// 0 when the piece can be made better now, 1 when diamonds can buy what its next quality lacks, else 2.
int EquipMediator::distanceToStep(const HeroEquip& piece) const {
  if (canImprove(_type, piece)) return 0;
  const bool canBuy =
      _type == Type::kLevel && EquipGrowth(world()).qualityStepByDiamond(piece).possible(world().get<Bag>());
  return canBuy ? 1 : 2;
}

// An empty tip is what callers take as open.
std::string EquipMediator::whyClosed(Type type) const {
  return SystemKeeper(world()).isUnlock(kTabs[static_cast<std::size_t>(tagOf(type) - 1)].function).tip;
}

// Takes the hero from the piece, not from _heroId, because heroNearestToStep also asks about other
// heroes. kRefine ends up false, so a screen opened for refining finds distance 2 everywhere and
// falls back to the strongest hero.
bool EquipMediator::canImprove(Type type, const HeroEquip& equip) const {
  const std::string& hero = equip.getOwner().getId();
  if (type == Type::kLevel) return get<EquipSystem>().hasLevelUpTip(hero, equip.getId());
  if (type == Type::kStar) return EquipGrowth(world()).recommendsStar(equip);
  return type == Type::kEvolve && get<EquipSystem>().hasSingleEquipRedPointByEvolve(hero, equip.getId());
}

// Goes through the tab widget instead of calling showTab, so that the selected tab changes too.
void EquipMediator::openTab(Type type) {
  if (const std::string closed = whyClosed(type); !closed.empty()) return showTip(closed);
  _tabs->selectTabByTag(tagOf(type));
}

// _type is set first because refresh reads it, and linkParameters writes it into the link.
void EquipMediator::showTab(Type type) {
  _type = type;
  if (type == Type::kLevel) showPage("card.page", kEquipLevelPage, {.stars = false});
  if (type == Type::kStar) showPage("card.page", kEquipStarPage, {.stars = true});
  if (type == Type::kRefine) showPage("card.page", kEquipRefinePage);
  if (type == Type::kEvolve) showPage("card.page", kEquipEvolvePage);
  refresh();
}

void EquipMediator::choose(int place) {
  _place = place;
  refresh();
  // refresh doesn't reach the page, so it is told separately, after _place has changed. There may
  // be no page yet.
  if (BaseViewMediator* shown = page("card.page")) shown->refreshView();
}

void EquipMediator::refresh() {
  for (const auto& equip : get<HeroSystem>().getHeroById(_heroId)->getEquips()) showPiece(*equip);
  _show->updateEquipInfo(piece(), _type == Type::kEvolve);
  showRefinedNumbers();
  // Must be worked out before _quality and the text are overwritten below, as they still hold what
  // was last shown.
  Label& name = label("card.name");
  // A new quality may change only the colour of the name, an awakening only its text.
  const bool risen = piece().getQuality() != _quality || piece().getName() != name.text();
  // The name pops when the same piece has risen, not when another piece was chosen. The exchange
  // stands on the left so that _pieceId is updated even when risen is false.
  if (std::exchange(_pieceId, piece().getId()) == piece().getId() && risen) Movements::pop(name);
  _quality = piece().getQuality();
  name.setText(piece().getName());
  GameStyle::setQualityText(name, HeroEquip::getColorIndex(piece().getQuality()));
  setText("card.type", HeroEquip::getTypeName(world(), piece().getId()));
  // Equipment pieces can be recruited once relations are unlocked.
  child("btn_casting").setVisible(whyClosed(Type::kEvolve).empty());
  // Still null while enterWithData is building the tabs.
  if (_tabs) _tabs->refreshRedPoints();
}

/// Shows a piece with its level; the chosen one is lit.
void EquipMediator::showPiece(const HeroEquip& equip) {
  Node& shown = child("equip" + std::to_string(equip.getIndex()));
  const bool chosen = equip.getIndex() == _place;
  shown.child("light").setVisible(chosen);
  shown.child<Panel>("plaque").setLook(chosen ? "lit flat" : "night flat");
  const Surface paper = chosen ? Surface::Lit : Surface::Night;
  shown.child<Label>("word").setStyle(Skin::text("small", paper));
  shown.child<Label>("level").setStyle(Skin::text("number", paper));
  shown.child<Label>("level").setText(std::to_string(equip.getLevel()));
  shown.child<Sprite>("picture").setPicture(Pictures::icon(equip.getIcon(), 84));
  // Looks at all open pages, not just the shown one, so a piece can be marked for a step on
  // another tab.
  shown.child("news").setVisible(std::ranges::any_of(
      kTabs, [&](const PageTab& tab) { return whyClosed(tab.type).empty() && canImprove(tab.type, equip); }));
}

/// Shows what refining gave the piece, a note for each slot.
void EquipMediator::showRefinedNumbers() {
  const bool open = whyClosed(Type::kRefine).empty();
  const auto& slots = piece().getRefineSlotList();
  for (std::size_t i = 0; i < 4; ++i) {
    Node& note = child("notes.refine" + std::to_string(i + 1));
    note.setVisible(open && i < slots.size());
    // The layout has four notes, but a piece may have fewer slots: with two, notes 3 and 4 are
    // hidden and must not read slots[i].
    if (i >= slots.size()) continue;
    const EquipRefineSlot& slot = *slots[i];
    const bool given = !slot.createEffectData().empty();
    note.child("lock").setVisible(!slot.isUnlocked());
    note.child("number").setVisible(slot.isUnlocked());
    note.child("attribute").setVisible(slot.isUnlocked());
    note.child<Sprite>("attribute").setPicture(Pictures::icon(attrIcon(slot.getAttr()), 24));
    note.as<Panel>().setLook(given ? "lit flat" : "night flat");
    note.child<Label>("number").setStyle(Skin::text("number small", given ? Surface::Lit : Surface::Night));
    note.child<Label>("number").setText(slot.shown(slot.getAttribute().num.value_or(0)));
  }
}

}  // namespace qel
