#pragma once

#include <algorithm>
#include <string>

#include "protocol/activity.h"
#include "protocol/develop.h"
#include "protocol/recharge.h"
#include "qel/gameplay/activity/model/ActivityList.h"
#include "qel/gameplay/develop/model/bag/Bag.h"
#include "support/TestClient.h"

namespace qel {

/// A player with much of everything, at the beginning of the given activity.
struct ActivityPlayer : TestClient {
  explicit ActivityPlayer(const char* activity, int invitations = 0, TestOptions options = {})
      : TestClient(newPlayer()
                       .with("player.stages.M01.points.M01P02.isPass", true)
                       .with("player.stages.M01.points.M01P07.isPass", true)
                       .with("player.stages.M01.points.M01P08.isPass", true)
                       .with("player.stages.M02.points.M02P01.isPass", true)
                       .with("player.stages.M02.points.M02P03.isPass", true)
                       .with("player.stages.M02.points.M02P08.isPass", true)
                       .with("player.level", levelFor(activity))
                       .with([](PlayerData& data) {
                         data.set("player.createTime", data.world().serverMillis() - 100LL * 86'400'000);
                       })
                       .with("player.mallInfo.pocketMoney", 700)
                       .withItem("IM_DiamondDraw", invitations)
                       .withItem("IR_Diamond", 20'000),
                   std::move(options)),
        id(activity) {
    for (int day = 0; day < 60 && !list().getActivityById(id); ++day) {
      clock().advance(86'400);
      run(0.2);
    }
  }
  const ActivityList& list() { return player().world().get<ActivityList>(); }
  template <class Kind>
  const Kind& activity() {
    return dynamic_cast<const Kind&>(*list().getActivityById(id));
  }
  Value request(int opcode, Value params = Value::map()) {
    return server().request(client().roleId(), opcode, std::move(params));
  }
  /// Asks the server for an operation of the activity: `operation` is its "doActivityType".
  Value ask(int operation, Value param) {
    param.set("doActivityType", operation);
    return request(protocol::activity::kDoActivity, Value::map({{"activityId", id}, {"param", param}}));
  }
  /// Buys a product for play money. Returns the result code of the order if it fails, otherwise that of the payment.
  int buy(const char* payId) {
    using namespace protocol::recharge;
    Value answer = request(kOrder, Value::map({{"payId", payId}}));
    if (answer["resCode"].integer() == GS_SUCCESS)
      answer = request(kPayWithPlayMoney, Value::map({{"orderId", answer["data"]["orderId"]}}));
    return answer["resCode"].asInt();
  }
  /// Asks the server for an operation of the activity, and returns whether it was granted.
  bool isGranted(int operation, const Value& param) { return ask(operation, param)["resCode"].integer() == GS_SUCCESS; }
  std::int64_t held(std::string_view thing) { return player().world().get<Bag>().count(thing); }
  std::string id;

 private:
  static std::int64_t levelFor(const char* activity) {
    const Value& row = testConfig().getRecordById("Activity", activity);
    return std::max<std::int64_t>(30, row["ClientCondition"]["LEVEL"].at(0).integer());
  }
};

}  // namespace qel
