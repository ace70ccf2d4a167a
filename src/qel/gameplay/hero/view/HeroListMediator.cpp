/*
 * Lists heroes as cards, filtered by a type tab, and opens a hero's screen on a tap. show()
 * rebuilds `_heroes` from the world, orders and filters it, and picks the layout. fill() and the
 * tap handler then look heroes up by row in that same list, so rows and `_heroes` must stay in
 * step.
 */
#include "qel/gameplay/hero/view/HeroListMediator.h"

#include <algorithm>
#include <utility>

#include "engine/widgets/Label.h"
#include "engine/widgets/TableView.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/TabBtnWidget.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/TopInfoWidget.h"
#include "qel/gameplay/develop/HeroSystem.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "qel/gameplay/hero/api.h"
#include "qel/gameplay/hero/view/HeroNewCardShowWidget.h"

namespace qel {

void HeroListMediator::enterWithData() {
  showTopInfo(*this, text("Hero_Company"), {std::string(CurrencyIdKind::kGold), std::string(CurrencyIdKind::kDiamond)});
  // The table counts rows from 1, the vector from 0.
  view().child<TableView>("list").onTap("", [this](int row) { open(_heroes[static_cast<std::size_t>(row - 1)]); });
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &HeroListMediator::refresh);
  // Same order as the tabs, which count from 1. The empty first type turns the filter off.
  const std::vector<std::string> types = {"", "TANK", "DPS", "GANK"};
  std::vector<TabItem> tabs = {{text("Hero_All"), "heroes"}};
  for (std::size_t i = 1; i < types.size(); ++i) tabs.push_back({text("HeroType_" + types[i]), types[i]});
  // `types` is captured by value, because the callback outlives this method.
  bindWidget<TabBtnWidget>("tabs", {.btnDatas = std::move(tabs), .onClickTab = [this, types](int tab) {
                                      _type = types[static_cast<std::size_t>(tab - 1)];
                                      show(false);
                                    }});
}

void HeroListMediator::resumeWithData(const Payload&) { refresh(); }

void HeroListMediator::show(bool keepPlace) {
  // Takes in the fresh list and keeps the former one, whose order is needed below.
  const std::vector<ListedHero> before = std::exchange(_heroes, allHeroes(world()));
  // A hero that wasn't listed gets the place after the last one. With A, B before and C, B, A now,
  // the order becomes A, B, C; several new heroes keep their order among themselves, because the
  // sort is stable.
  const auto placeOf = [&before](const ListedHero& hero) {
    return std::ranges::find(before, hero.id, &ListedHero::id) - before.begin();
  };
  // Heroes keep their places, even when they have grown meanwhile.
  if (keepPlace) std::ranges::stable_sort(_heroes, {}, placeOf);
  std::erase_if(_heroes, [this](const ListedHero& hero) { return !_type.empty() && hero.type != _type; });
  auto& list = view().child<TableView>("list");
  // A few heroes get larger cards in two rows.
  constexpr std::size_t kFew = 8;
  const bool few = _heroes.size() <= kFew;
  // Rounds up so that two rows suffice: 5 heroes need 3 columns, 8 need 4.
  list.setColumns(few ? static_cast<int>(_heroes.size() + 1) / 2 : 0);
  list.show(
      _heroes.size(), [this](Node& card, int row) { fill(card, _heroes[static_cast<std::size_t>(row - 1)]); },
      keepPlace);
  if (const std::string_view cell = few ? "few" : "many"; std::exchange(_template, cell) != cell)
    list.setCell(child(cell));
}

void HeroListMediator::fill(Node& card, const ListedHero& hero) {
  // The widget is a temporary that only fills the card's nodes. A hero who isn't owned is passed
  // with level 0 and without stars.
  HeroNewCardShowWidget(client(), card.child("card"))
      .updateRoleInfo({.id = hero.id,
                       .quality = hero.quality,
                       .star = hero.star,
                       .level = hero.owned ? hero.level : 0,
                       .cardFrame = HeroNewCardShowWidget::cardFrameOf(world(), hero.id)},
                      {.hideStars = !hero.owned, .notHasHero = !hero.owned});
  card.child("snippets").setVisible(!hero.owned);
  // A red point on a page of the hero's screen, or at one of its entrances.
  const bool hasNews = hero.owned && (get<HeroSystem>().hasRedPoint(hero.id) || get<HeroEntrances>().hasNew(hero.id));
  // A hero who can be composed gets the mark too, without being owned.
  card.child("news").setVisible(hero.canCompose() || hasNews);
  // Shows a call to join once the hero can be composed, and until then the progress, such as 12 /
  // 50.
  card.child<Label>("snippets.count")
      .setText(hero.canCompose()
                   ? text("Hero_Join")
                   : GameStyle::amountText(hero.pieces) + " / " + GameStyle::amountText(hero.piecesNeeded));
}

// A hero who isn't owned opens the information screen, even when there are enough pieces to
// compose.
void HeroListMediator::open(const ListedHero& hero) {
  if (hero.owned) return push(kStrengthenView, {.id = hero.id});
  push(kHeroInfoShowView, {.heroId = hero.id});
}

}  // namespace qel
