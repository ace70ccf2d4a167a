#pragma once

#include <functional>
#include <optional>
#include <string>

#include "common/Value.h"
#include "protocol/adventure.h"
#include "qel/base/Actor.h"
#include "qel/base/Service.h"
#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/adventure/model/AdventureStage.h"

namespace qel {

/// The Road Show for the screens: its requests, and the fights with its bosses from the curtain to their result.
class AdventureSystem : public Actor {
 public:
  explicit AdventureSystem(Client& client);

  const AdventureStage& stage() const { return _stage; }

  using Done = std::function<void(const Value& data)>;
  /// Tells of success alone; refusals have shown their tip.
  void ask(protocol::adventure::Opcode opcode, Value params = Value::map(), Done done = {});
  /// Does not hold up the screen, and always tells: without an answer the data is null.
  void askQuietly(protocol::adventure::Opcode opcode, Value params, Done answered = {});
  /// Shows the rewards that come of it.
  void claim(protocol::adventure::Opcode opcode, Value params = Value::map());

  /// Offers more of a currency for diamonds.
  void offerVigour();
  void offerVitality();
  void offerRoof();

  /// The next fight with a stop's boss; says what stands against it.
  void requestEnterAdventureBattle(const std::string& pointId);

  /// A stop that has opened since the player last heard of one; "" for none. Asking counts as hearing.
  std::string takeNewOpenPoint();

 private:
  void offer(const std::optional<AdventureStage::Offer>& offer, const char* question,
             protocol::adventure::Opcode opcode);
  void enter(const std::string& pointId);
  void begin(const std::string& pointId, const Value& battle);
  void showLateWin(const Value& data);
  void showResult(const Value& data, std::function<void()> leave);

  AdventureStage _stage;
  ServerFight _fight;
  bool _vigourWasFull = false;
};

}  // namespace qel
