/*
 * Lets the player write a battle cry and invite others to a duel, for a price and a limited number
 * of times. enterWithData builds the fixed parts once, while refresh redraws the times left, the
 * price and the rewards, and runs again after a cancelled invitation or a player sync. Sending
 * only makes a request; the popup stays open until EVT_SENDDATEBATTLE_SUCC arrives.
 */
#include "qel/gameplay/chat/view/DateBattlePopMediator.h"

#include "common/OneOf.h"
#include "config/ConfigReader.h"
#include "engine/widgets/EditBox.h"
#include "engine/widgets/Label.h"
#include "engine/widgets/Sprite.h"
#include "qel/base/Events.h"
#include "qel/base/widgets/InputTips.h"
#include "qel/gameplay/common/GameStyle.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/gameplay/develop/BagSystem.h"
#include "qel/gameplay/develop/model/Player.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "qel/gameplay/reward/model/Reward.h"
#include "qel/utils/Audio.h"

namespace qel {

void DateBattlePopMediator::enterWithData() {
  ConfigReader& config = world().config();
  auto& cry = view().child<EditBox>("main.cry");
  const int limit = config.constant("DateBattle_WordLimit").asInt();
  const Value& cries = config.constant("DateBattle_BattleCry");
  cry.setMaxLength(limit);
  // A random cry is proposed. With an empty list the box keeps the text it has.
  if (!cries.empty()) cry.setText(text(oneOf(world().random(), cries).text()));
  setText("main.limit", text("DateBattle_UI2", Value::map({{"num", limit}})));
  tellInputLimits(*this, cry);
  // Every Began event empties the box, whether it holds the proposed cry or words typed earlier.
  keep(cry.events().connect([this, &cry](EditBox::Event event) {
    if (event != EditBox::Event::Began) return;
    child("main.limit").setVisible(false);
    cry.setText("");
  }));
  onTap("main.btn_send", &DateBattlePopMediator::onClickSend);
  mapEvent(EVT_SENDDATEBATTLE_SUCC, [this](const None&) { close(); });
  mapEvent(EVT_CANCELDATEBATTLE_SUCC, &DateBattlePopMediator::refresh);
  mapEvent(EVT_PLAYER_SYNCHRONIZED, &DateBattlePopMediator::refresh);
  showRules();
  refresh();
  _system.markDateBattlesSeen();
}

void DateBattlePopMediator::refresh() {
  const DateBattle& dates = _system.getChat().getDateBattle();
  setText("main.times", text("DateBattle_Times",
                             Value::map({{"num", dates.getRemainBattleTimes()}, {"max", dates.getMaxBattleTimes()}})));
  const Amount& cost = dates.getCostData();
  setText("main.btn_send.price", GameStyle::amountText(cost.amount));
  GameStyle::setCostText(view().child<Label>("main.btn_send.price"), !world().get<Bag>().shortage({cost}));
  view().child<Sprite>("main.btn_send.pic").setPicture(get<IconFactory>().createPic(cost.id));
  showRewards();
}

// Appends to main.rules without clearing it, so it runs once per popup and isn't part of refresh.
void DateBattlePopMediator::showRules() {
  const Value& mates = world().config().constant("DateBattle_MateRule");
  // Both numbers are the second entries of their ranges: a RankingRange of [1, 50] puts 50 into
  // the text as `rank`.
  const Value params = Value::map({{"num", mates["BattleValueRange"].at(1)}, {"rank", mates["RankingRange"].at(1)}});
  for (const Value& key : world().config().constant("DateBattle_Rule").items()) {
    const std::string rule = text(key.text(), params);
    if (!rule.empty()) child("main.rules").add(child("rule").clone()).as<Label>().setText(rule);
  }
}

void DateBattlePopMediator::showRewards() {
  ConfigReader& config = world().config();
  Node& rows = child("main.rewards");
  // refresh may run many times, and without this each run would add all rows again.
  rows.removeChildren();
  const Value &won = config.constant("DateBattle_Reward"), &lost = config.constant("DateBattle_Reward_Lose");
  const RewardSystem rewards(world());
  // The two lists are read in step, so the list for lost duels needs an entry for each one in the
  // list for won duels.
  for (std::size_t i = 0; i < won.size(); ++i) {
    Node& row = rows.add(child("reward").clone());
    // Records are asked for by numbers from 1, so the row at i = 0 shows record 1.
    const int number = static_cast<int>(i) + 1, had = _system.getChat().getDateBattle().getRewardRecords(number);
    row.child<Label>("title").setText(text("DateBattle_RewardRule", Value::map({{"num", number}})));
    get<IconFactory>().fill(row.child("win"), rewards.getContent(won.at(i).view()), {.size = 54});
    get<IconFactory>().fill(row.child("lose"), rewards.getContent(lost.at(i).view()), {.size = 54});
    // A record of 1 marks the reward for winning and 2 the one for losing. Any other value marks
    // neither.
    row.child("won").setVisible(had == 1);
    row.child("lost").setVisible(had == 2);
  }
}

void DateBattlePopMediator::onClickSend() {
  const DateBattle& dates = _system.getChat().getDateBattle();
  const auto refuse = [this](const std::string& why) {
    get<Audio>().play("Se_Ty_Error");
    showTip(why);
  };
  // The checks run in this order: no times left, an invitation that still waits (its message id
  // isn't 0), then a price the player can't pay. The request is made only after all three.
  if (dates.getRemainBattleTimes() <= 0) return refuse(text("17001"));
  if (dates.getMessageId() != 0) return refuse(text("17002"));
  if (!get<BagSystem>().checkCostEnough({dates.getCostData()}, Shortage::Tip)) return;
  get<Audio>().play("Se_Click_Battle");
  _system.updateActiveMember();
  const auto [type, room] = roomOf(ChannelId::kDateBattle);
  _system.requestSendDate(type, room,
                          Value::map({{"channelIds", Value::list({ChannelId::kDateBattle})},
                                      {"sender", world().get<Player>().getRid()},
                                      {"time", world().serverMillis()},
                                      {"type", static_cast<int>(MessageType::kDateBattle)},
                                      {"content", view().child<EditBox>("main.cry").text()},
                                      {"battleStatus", DateBattleStatus::kWaits}}));
}

}  // namespace qel
