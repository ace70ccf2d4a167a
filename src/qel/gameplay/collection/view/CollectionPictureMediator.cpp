/*
 * Draws a book of hero photographs, six teams to a pair of pages, and turns through it. All state
 * is the index of the visible pair; opening, turning and refreshing change it at most and then
 * rebuild both pages through showPagePair(), which clones a card for each team and lets showHero()
 * fill each photograph. Nothing is kept from the old cards, so whatever they show has to come from
 * the collection, the hero list or the bag at that moment.
 */
#include "qel/gameplay/collection/view/CollectionPictureMediator.h"

#include <algorithm>

#include "config/ConfigReader.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Label.h"
#include "qel/base/Events.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/gameplay/guide/Quiet.h"
#include "qel/utils/Audio.h"
#include "qel/utils/Movements.h"

namespace qel {

void CollectionPictureMediator::setupView() {
  get<CollectionSystem>().requestHeroesRank();
  onTap("btn_prev", [this] { turn(-1); });
  onTap("btn_next", [this] { turn(1); });
  _pagePair = pairWithRedPoint();
  showPagePair();
  notifyWaiting("enter_collection_picture_view");
}

// Rounds up, so that a last, partly filled pair counts too: 7 teams give (7 + 5) / 6 = 2 pairs, 6
// teams give 11 / 6 = 1.
int CollectionPictureMediator::pagePairs() const {
  const auto teams = static_cast<int>(get<CollectionSystem>().getCollection().getTeamList().size());
  return (teams + kTeamsPerPair - 1) / kTeamsPerPair;
}

int CollectionPictureMediator::pairWithRedPoint() const {
  // A tutorial points at the first team.
  if (isHeldByGuide(client())) return 0;
  const auto& teams = get<CollectionSystem>().getCollection().getTeamList();
  const auto found = std::ranges::find_if(teams, [this](const CollectionTeam& team) {
    const auto heroes = team.getHero().items();
    return std::ranges::any_of(heroes,
                               [this](const Value& id) { return get<CollectionSystem>().hasHeroNews(id.view()); });
  });
  // The division turns a team's index into its pair: the team at index 7 lies on pair 7 / 6 = 1,
  // the second one.
  return found == teams.end() ? 0 : static_cast<int>(found - teams.begin()) / kTeamsPerPair;
}

void CollectionPictureMediator::refreshView() { showPagePair(); }

void CollectionPictureMediator::setTableViewOffset() {
  const int news = pairWithRedPoint();
  // The exchange stores the new pair and returns the old one, so the pages are rebuilt only if the
  // book really has to turn.
  if (std::exchange(_pagePair, news) != news) showPagePair();
}

void CollectionPictureMediator::turn(int by) {
  _pagePair = std::clamp(_pagePair + by, 0, pagePairs() - 1);
  get<Audio>().play("Se_Click_Common_Tab");
  showPagePair();
  playAppearAnim();
}

void CollectionPictureMediator::playAppearAnim() {
  qel::adjustLayout(view());
  for (const char* page : {"left", "right"}) Movements::riseInTurn(child(page));
}

void CollectionPictureMediator::showPagePair() {
  child("btn_prev").setVisible(_pagePair > 0);
  child("btn_next").setVisible(_pagePair < pagePairs() - 1);
  setText("number", text("Collect_Page", Value::map({{"page", _pagePair + 1}, {"pages", pagePairs()}})));
  const auto& teams = get<CollectionSystem>().getCollection().getTeamList();
  for (int place = 0; place < kTeamsPerPair; ++place) {
    Node& page = child(place < kTeamsPerPage ? "left" : "right");
    // Runs at places 0 and 3, the first of each page. This is why a missing team below leads to
    // `continue` and not to the end of the loop: with 8 teams the second pair ends after place 1,
    // but place 3 must still clear the right page of its old cards.
    if (place % kTeamsPerPage == 0) page.removeChildren();
    const auto index = static_cast<std::size_t>(_pagePair * kTeamsPerPair + place);
    if (index >= teams.size()) continue;
    Node& card = page.add(child("team").clone());
    card.setVisible(true).setName("team" + std::to_string(place % kTeamsPerPage + 1));
    card.child<Label>("name").setText(text(teams[index].getName()));
    for (std::size_t i = 0; i < 3; ++i) {
      Node& cell = card.child("heroes").add(child("hero").clone());
      cell.setVisible(true).setName("hero" + std::to_string(i + 1));
      // Each photograph is turned by a few degrees, as if stuck in by hand.
      cell.setRotation(static_cast<float>((index * 3 + i * 2) % 5) - 2);
      showHero(cell, teams[index].getHero().at(i).text());
    }
  }
  // The path consists of the names given to the clones above, so it has to change along with them.
  setClickEnv("collection_pic.hero1", "left.team1.heroes.hero1");
}

void CollectionPictureMediator::showHero(Node& cell, const std::string& heroId) {
  const auto& book = get<CollectionSystem>();
  const HeroCollectionState* state = book.getCollection().getHeroState(heroId);
  // Owned and ready are separate questions: the first asks the hero list, the second whether the
  // hero can be composed. Most parts of the cell follow from these two.
  const bool owned = world().get<HeroList>().hasHero(heroId), ready = book.isHeroCanCompose(heroId);
  const auto show = [&](const char* part, bool shown) { cell.child(part).setVisible(shown); };
  show("photo", owned);
  show("tape", owned);
  show("hole", !owned);
  show("stick", ready);
  show("lineup", book.isMainTeamById(heroId));
  show("full", owned && state && state->isFullFavor());
  if (owned || ready) {
    Node& head = cell.child("head");
    head.add(makePortrait(heroId, 62)).setPosition(head.size().width / 2, head.size().height / 2);
  }
  bool counts = false;
  if (state && !owned) {
    const Amount cost = HeroGrowth(world()).composeCost(heroId);
    // The share of the pieces that the player holds: 15 of 60 give 0.25, which fills the hole to
    // 25 percent. The divisor is at least 1, so a cost of 0 can't divide by zero.
    const double share = static_cast<double>(world().get<Bag>().count(cost.id)) /
                         static_cast<double>(std::max<std::int64_t>(cost.amount, 1));
    // The count and the filling appear from a configured share on, and not once the hero is ready,
    // when the stick shows the cost instead.
    counts = !ready && share >= world().config().constant("Collect_P1_Progress").number();
    CostWidget::show(client(), cell.child(ready ? "stick.cost" : "count.cost"),
                     {.id = cost.id, .amount = cost.amount, .showHeld = !ready});
    cell.child<Bar>("filled").setPercent(static_cast<float>(share * 100));
  }
  show("count", counts);
  show("filled", counts);
  show("treat", book.isHeroPhaseCanUnlock(heroId));
  show("news", book.hasHeroNews(heroId));
  onTap(cell, [this, heroId] { onClickHero(heroId); });
}

}  // namespace qel
