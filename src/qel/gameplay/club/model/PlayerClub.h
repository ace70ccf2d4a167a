#pragma once

#include "common/Owner.h"
#include "qel/gameplay/club/model/ClubInfo.h"
#include "qel/gameplay/club/model/ClubTechnology.h"

namespace qel {

class World;

/// The time from which a member may ask to lead a club, when he joined at `joined`. Both are server seconds.
std::int64_t mayLeadClubFrom(World& world, std::int64_t joined);

/// The club that the player is in, and how many donations he has left today. That number stays when he changes clubs.
class PlayerClub : public Owner {
 public:
  explicit PlayerClub(World& world);

  bool getHasJoinClub() const { return !_info.clubId.empty(); }
  ClubInfo& getInfo() { return _info; }
  const ClubInfo& getInfo() const { return _info; }
  ClubTechnologyList& getTechnology() { return _technology; }

  /// Donations left today.
  int getCurDonateCount() const { return _curDonateCount; }
  int getMaxDonateCount() const;

  /// Takes the fields of the club that an answer has. All others keep their values.
  void synchronize(const Value& club);
  /// Forgets the club, because the player is in none any more.
  void leave();

 private:
  void syncOwn(const Value& playerClub);
  World& _world;
  ClubInfo _info;
  ClubTechnologyList _technology;
  int _curDonateCount;
};

}  // namespace qel
