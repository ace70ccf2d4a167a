/*
 * Builds a card for each hero group once, in setupView(), and afterwards updates those same cards
 * in place. Cards and groups are matched by position, so getGroupList() must keep its order and
 * length while the page lives. Stars, ownership and totals are read anew from the models on each
 * refreshView(), and the view holds no copy of them.
 */
#include "qel/gameplay/collection/view/CollectionCharacterMediator.h"

#include <algorithm>

#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/widgets/Bar.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/ScrollView.h"
#include "qel/gameplay/collection/view/RewardBar.h"
#include "qel/gameplay/common/CostWidget.h"
#include "qel/gameplay/develop/model/effect/AttrType.h"
#include "qel/gameplay/develop/model/hero/HeroGrowth.h"
#include "qel/gameplay/develop/model/hero/HeroList.h"
#include "qel/utils/Movements.h"

namespace qel {

void CollectionCharacterMediator::setupView() {
  auto& list = view().child<ScrollView>("list");
  const auto& groups = get<CollectionSystem>().getCollection().getGroupList();
  for (const CollectionTeam& group : groups) {
    Node& card = list.content().add(child("group").clone());
    card.setVisible(true).setName(group.id);
    card.child<Label>("title").setText(text(group.getName()));
    for (const Value& id : group.getHero().items()) {
      // The head takes the hero id as its name, which is how showTeam() finds it again.
      Node& head = card.child("heroes").add(child("head").clone());
      head.setVisible(true).setName(id.view());
      head.add(makePortrait(id.view(), 50)).setPosition(head.size().width / 2, head.size().height / 2);
      onTap(head, [this, hero = id.text()] { onClickHero(hero); });
    }
    onTap(card, [this, id = group.id] { popup(kCollectionRewardTipsView, {id}); });
    // The group is looked up again by id at the time of the tap. The first step in list order that
    // can be claimed is requested and ends the handler, so one tap claims one step: with steps at
    // 3, 6 and 9 stars, 3 taken and 6 ready, it asks for 6. With nothing to claim, the tap
    // explains the rewards instead.
    onTap(card.child("btn_gift"), [this, id = group.id] {
      const CollectionTeam* now = get<CollectionSystem>().getCollection().getGroupById(id);
      for (const Value& step : now->getReward().items())
        if (get<CollectionSystem>().getCollection().getRewardStatus(*now, step["star"].integer()) ==
            CollectLockType::kCanUnlock)
          return get<CollectionSystem>().requestGroupReward(id, step["star"].integer());
      popup(kCollectionRewardTipsView, {id});
    });
    _cards.push_back(&card);
  }
  refreshView();
}

void CollectionCharacterMediator::setTableViewOffset() {
  const auto& groups = get<CollectionSystem>().getCollection().getGroupList();
  const auto news = std::ranges::find_if(
      groups, [this](const CollectionTeam& group) { return get<CollectionSystem>().getCollection().hasReward(group); });
  if (news == groups.end()) return;
  // The main mediator calls this method before playAppearAnim(), which lays out the view, so the
  // scroll is delayed rather than done at once. The position of the group in the list is also the
  // position of its card.
  after(0, [this, card = _cards[static_cast<std::size_t>(news - groups.begin())]] {
    view().child<ScrollView>("list").reveal(*card, false);
  });
}

void CollectionCharacterMediator::playAppearAnim() {
  qel::adjustLayout(view());
  Movements::riseInTurn(view().child<ScrollView>("list").content());
}

// Besides the cards, this fills the totals that all groups give together: three attribute sums,
// then the effect descriptions joined into one line. The separator goes before each description
// but the first, so two of them read "A · B".
void CollectionCharacterMediator::refreshView() {
  const Collection& book = get<CollectionSystem>().getCollection();
  for (std::size_t i = 0; i < _cards.size(); ++i) showTeam(*_cards[i], book.getGroupList()[i]);
  const AttrNumbers sums = book.getAttributes();
  for (std::string_view type : {HeroAttributeType::kAttack, HeroAttributeType::kDefense, HeroAttributeType::kHp})
    setText("gives." + std::string(type), "+" + HeroAttrTypeConfig::changePercentAttrNumStr(type, sums[type]));
  std::string also;
  for (const std::string& desc : book.getTeamEffectDescs()) also += (also.empty() ? "" : " · ") + desc;
  setText("also", also);
}

void CollectionCharacterMediator::showTeam(Node& card, const CollectionTeam& group) {
  const Collection& book = get<CollectionSystem>().getCollection();
  // Counts the heroes of the group that the player lacks. A hero that could be composed but isn't
  // owned yet still counts as missing, although its head is shown in full colour.
  int missing = 0;
  for (const Value& id : group.getHero().items()) {
    const bool owned = world().get<HeroList>().hasHero(id.view());
    missing += !owned;
    Node& head = card.child("heroes").child(id.view());
    const bool ready = get<CollectionSystem>().isHeroCanCompose(id.view());
    head.setGray(!owned && !ready);
    head.setOpacity(owned || ready ? 255 : 110);
    head.child("news").setVisible(ready);
    head.child("price").setVisible(ready);
    // The cost is worked out just for heroes that can be composed; for the others the price node
    // has been hidden above.
    if (!ready) continue;
    const Amount cost = HeroGrowth(world()).composeCost(id.view());
    CostWidget::show(client(), head.child("price.cost"), {.id = cost.id, .amount = cost.amount});
  }
  const int stars = book.getStars(group);
  card.child<Label>("state").setText(missing ? text("Collect_TeamGap", Value::map({{"num", missing}}))
                                             : text("Collect_TeamWhole"));
  card.child<Label>("stars").setText(std::to_string(stars));
  card.child<Bar>("progress").setPercent(static_cast<float>(rewardBarPercent(group.getReward(), stars)));
  card.child("btn_gift.news").setVisible(book.hasReward(group));
}

}  // namespace qel
