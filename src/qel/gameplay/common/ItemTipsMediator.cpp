#include "qel/gameplay/common/ItemTipsMediator.h"

#include "config/ConfigReader.h"
#include "engine/widgets/Cell.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/reward/model/ItemSources.h"

namespace qel {

void ItemTipsMediator::enterWithData(const Reward& reward) {
  const RewardSystem& rewards = world().get<RewardSystem>();
  get<IconFactory>().show(view().child<Cell>("main.icon"), reward, {.showAmount = false, .tips = false});
  setText("main.name", rewards.getName(reward));
  const std::string what = rewards.getFunctionDesc(reward);
  setText("main.desc", what);
  child("main.desc").setVisible(!what.empty());
  const bool counted = reward.type == RewardType::kItem;
  child("main.held").setVisible(counted);
  if (counted)
    setText("main.held",
            text("Item_Held", Value::map({{"num", GameStyle::amountText(world().get<Bag>().count(reward.code))}})));

  const Value& row = world().config().getRecordById("Item", reward.code);
  // Where there is more of it, or else who takes it. The words above tell what it is for, so the button says which.
  const bool spent = row["Link"].view().empty() && row.has("SpentAt");
  const std::string link = row[spent ? "SpentAt" : "Link"].text();
  child("main.btn_go").setVisible(!link.empty());
  const bool sold = link.starts_with("view://ShopMainView") || link.starts_with("view://buy");
  setText("main.btn_go", spent ? placeName(world(), link) : text(sold ? "Source_Buy" : "Bag_Source"));
  onTap("main.btn_go", [this, link] {
    close();
    openLink(link);
  });
}

}  // namespace qel
