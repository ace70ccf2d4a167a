/*
 * Fills two popups about an item from the same sources: the icon factory, the reward system's
 * texts, the bag's count and the "Link" column of the "Item" table. The first describes a reward,
 * the second shows how many of an item are held and whether there is a way to get it. In both, the
 * go button appears only when there is a link.
 */
#include "qel/base/ItemTipsMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Cell.h"
#include "qel/base/IconFactory.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/utils/GameStyle.h"

namespace qel {

void ItemTipsMediator::enterWithData(const Reward& reward) {
  const RewardSystem& rewards = world().get<RewardSystem>();
  get<IconFactory>().show(view().child<Cell>("main.icon"), reward, {.showAmount = false, .tips = false});
  setText("main.name", rewards.getName(reward));
  const std::string what = rewards.getFunctionDesc(reward);
  setText("main.desc", what);
  child("main.desc").setVisible(!what.empty());
  // The bag is asked only about items, so rewards of other types show no held count.
  const bool counted = reward.type == RewardType::kItem;
  child("main.held").setVisible(counted);
  if (counted)
    setText("main.held",
            text("Item_Held", Value::map({{"num", GameStyle::amountText(world().get<Bag>().count(reward.code))}})));

  const std::string link = world().config().getDataByNameIdAndKey("Item", reward.code, "Link").text();
  child("main.btn_go").setVisible(!link.empty());
  // The handler runs long after this function has returned, so it holds its own copy of the link.
  onTap("main.btn_go", [this, link] {
    close();
    openLink(link);
  });
}

void SourceMediator::enterWithData(const Source& data) {
  const Reward reward{.code = data.id};
  get<IconFactory>().show(view().child<Cell>("main.icon"), reward, {.showAmount = false, .tips = false});
  setText("main.name", world().get<RewardSystem>().getName(reward));
  const std::string held = GameStyle::amountText(world().get<Bag>().count(data.id));
  // With needNum 10 the text names both the held count and 10; with 0 or less it names the held
  // count alone.
  setText("main.held",
          data.needNum > 0
              ? text("Item_HeldOf", Value::map({{"num", held}, {"need", GameStyle::amountText(data.needNum)}}))
              : text("Item_Held", Value::map({{"num", held}})));
  const std::string link = world().config().getDataByNameIdAndKey("Item", data.id, "Link").text();
  setText("main.desc", text(link.empty() ? "Item_NoSource" : "Item_Source"));
  child("main.btn_go").setVisible(!link.empty());
  onTap("main.btn_go", [this, link] {
    close();
    openLink(link);
  });
}

}  // namespace qel
