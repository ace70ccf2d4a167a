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

/// The Road Show for its screens: the requests, and the fights with bosses from their beginning to their result.
class AdventureSystem : public Actor {
 public:
  explicit AdventureSystem(Client& client);

  const AdventureStage& stage() const { return _stage; }

  /// Sends a request and shows the rewards that its answer brings.
  template <class Params>
  void claim(const Ask<Params, protocol::adventure::Given>& ask, const std::type_identity_t<Params>& params = {}) {
    get<Service>().ask(ask, params, [this](const protocol::adventure::Given& given) { showGiven(given); });
  }
  /// Sends a request. `answered` always runs: with null when it was refused or nobody answered.
  template <class Params, class Reply>
  void askQuietly(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params,
                  const std::type_identity_t<std::function<void(const Reply*)>>& answered, Service::Waiting waiting) {
    get<Service>().ask(
        ask, params, [answered](const Reply& reply) { answered(&reply); }, [answered] { answered(nullptr); }, waiting);
  }

  /// Each of these asks whether the player wants to buy more of something for diamonds.
  void offerVigour();
  void offerVitality();
  void offerRoof();

  /// Begins the next fight with a stop's boss, or tells why it can't begin.
  void requestEnterAdventureBattle(const std::string& pointId);

  /// A stop that has opened and of which the player was not told yet; "" for none. Each stop is returned only once.
  std::string takeNewOpenPoint();

 private:
  template <class Reply>
  void offer(const std::optional<AdventureStage::Offer>& offer, const char* question, const Ask<Nothing, Reply>& ask,
             const char* thanks = "Adventure_Bought");
  void showGiven(const protocol::adventure::Given& given);
  void enter(const std::string& pointId);
  void begin(const std::string& pointId, const Value& battle);
  void showLateWin(const protocol::adventure::FinishedBoss& end);
  void showResult(const protocol::adventure::FinishedBoss& end, std::function<void()> leave);

  AdventureStage _stage;
  ServerFight _fight;
};

}  // namespace qel
