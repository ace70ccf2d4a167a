#pragma once

#include <functional>
#include <optional>
#include <string>

#include "common/Value.h"
#include "protocol/adventure.h"
#include "qel/base/Actor.h"
#include "qel/battle/view/ServerFight.h"
#include "qel/gameplay/adventure/model/AdventureStage.h"
#include "qel/gameplay/adventure/service/AdventureService.h"

namespace qel {

/// The Road Show for the screens: its requests, and the fights with its bosses from the curtain to their result.
class AdventureSystem : public Actor {
 public:
  explicit AdventureSystem(Client& client);

  const AdventureStage& stage() const { return _stage; }

  /// Shows the rewards that come of it.
  template <class Params>
  void claim(const Ask<Params, protocol::adventure::Given>& ask, const std::type_identity_t<Params>& params = {}) {
    get<AdventureService>().ask(ask, params, [this](const protocol::adventure::Given& given) { showGiven(given); });
  }
  /// Always tells: null when it was refused or nobody answered.
  template <class Params, class Reply>
  void askQuietly(const Ask<Params, Reply>& ask, const std::type_identity_t<Params>& params,
                  const std::type_identity_t<std::function<void(const Reply*)>>& answered, Service::Waiting waiting) {
    get<AdventureService>().ask(
        ask, params, [answered](const Reply& reply) { answered(&reply); }, [answered] { answered(nullptr); }, waiting);
  }

  /// Offers more of a currency for diamonds.
  void offerVigour();
  void offerVitality();
  void offerRoof();

  /// The next fight with a stop's boss; says what stands against it.
  void requestEnterAdventureBattle(const std::string& pointId);

  /// A stop that has opened since the player last heard of one; "" for none. Asking counts as hearing.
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
