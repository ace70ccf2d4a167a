// Requests about training: heroes earn exp on training spots of the club, and members speed that up by cheering for
// each other.
#include <algorithm>
#include <cmath>

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "legs/TimeUtil.h"
#include "protocol/club.h"
#include "qel/gameplay/develop/model/GameTypes.h"
#include "server/core/Goods.h"
#include "server/core/Timing.h"
#include "server/features/club/ClubRequests.h"
#include "server/features/develop/Develop.h"
#include "server/features/friends/Friends.h"
#include "server/neighbours/Neighbours.h"

namespace qel {
namespace {

using namespace protocol::club;
namespace codes = protocol::develop;

const std::string kTraining = "player.playerClub.training";
const std::string kSpots = kTraining + ".spots.";
const std::string kTimesLeft = kTraining + ".times.value";

/// The row of "ClubSpeedUp" for so many cheers. More cheers than the table has rows count like the last row.
RowOf<"ClubSpeedUp"> rowOfCheers(ConfigReader& config, int cheers) {
  const auto rows = static_cast<int>(config.getKeysOfTable("ClubSpeedUp").size());
  return config.row<"ClubSpeedUp">(std::to_string(std::clamp(cheers, 1, std::max(rows, 1))));
}

/// Percent by which so many cheers speed up training.
int speedOf(ConfigReader& config, int cheers) { return cheers > 0 ? rowOfCheers(config, cheers)["Speed"].asInt() : 0; }

/// A training spot with the hero on it. His exp isn't stored: it follows from the time and the club's speeds since he
/// began.
struct TrainingSpot {
  // "" when the spot is free.
  std::string heroId;
  // Server seconds when the hero began to train.
  std::int64_t since = 0;
  // How many minutes of training cheers have added.
  double minutes = 0;
  FIELDS(heroId, since, minutes)
};

/// The training of a player's heroes in his club, with the cheers among its members.
class Training {
 public:
  Training(Server& server, PlayerData& player, Club& club)
      : _server(server),
        _player(player),
        _club(club),
        _config(server.world().config()),
        _now(server.world().get<TimeUtil>().now()) {}

  int places() const {
    return static_cast<int>(_config.constant("Club_TrainSpot")["free"].integer() +
                            _player.at(kTraining + ".bought").integer());
  }
  TrainingSpot spot(int place) const { return readFields<TrainingSpot>(_player.at(pathOf(place))); }

  /// How many minutes a hero has trained on a spot, at most those of "Club_TrainHours". Cheers add more.
  double minutes(const TrainingSpot& spot) const {
    double minutes = 0;
    std::int64_t from = spot.since;
    int percent = 0;
    const auto pass = [&](std::int64_t until) {
      if (until > from) {
        minutes += static_cast<double>(until - from) / 60 * (100 + percent) / 100;
        from = until;
      }
    };
    for (const ClubTraining::Speed& speed : _club.training.speeds)
      pass(std::min(speed.since, _now)), percent = speed.percent;
    pass(_now);
    return std::min(minutes, 60 * _config.constant("Club_TrainHours").number());
  }
  std::int64_t exp(const TrainingSpot& spot) const {
    const Hero* hero = _player.world().get<HeroList>().getHeroById(spot.heroId);
    if (!hero) return 0;
    return static_cast<std::int64_t>(_config.constant("Club_TrainExp").number() * hero->getLevel() *
                                     (minutes(spot) + spot.minutes) / 60);
  }

  void put(int place, const std::string& heroId) {
    take(place);
    _player.set(pathOf(place), writeFields(TrainingSpot{heroId, _now, 0}));
  }
  /// Ends the training on a spot. The hero who was there gets the exp that he has earned.
  void take(int place) {
    const TrainingSpot known = spot(place);
    if (known.heroId.empty()) return;
    const std::int64_t learnt = exp(known);
    _player.remove(pathOf(place));
    const Hero* hero = _player.world().get<HeroList>().getHeroById(known.heroId);
    const HeroGrowth growth(_player.world());
    if (hero && learnt > 0) develop::giveExp(_player, *hero, growth.afterExp(*hero, learnt, growth.levelLimit(false)));
  }
  /// The price of the next training spot in diamonds; null when all are bought.
  const Value& price() const {
    return _config.constant("Club_TrainSpot")["cost"].at(static_cast<std::size_t>(bought()));
  }
  int bought() const { return _player.at(kTraining + ".bought").asInt(); }
  void takeAll() {
    for (int place = 1; place <= places(); ++place) take(place);
  }
  void addMinutes(double minutes) {
    for (int place = 1; place <= places(); ++place)
      if (const TrainingSpot known = spot(place); !known.heroId.empty())
        _player.set(pathOf(place) + ".minutes", known.minutes + minutes);
  }

  TrainingNow describe() const {
    TrainingNow now;
    for (int place = 1; place <= places(); ++place) {
      const TrainingSpot known = spot(place);
      now.spots.push_back({known.heroId, exp(known), known.heroId.empty() ? 0 : minutes(known)});
    }
    const Value& spots = _config.constant("Club_TrainSpot");
    now.places = spots["free"].asInt() + static_cast<int>(spots["cost"].size());
    if (price().present()) now.price = price().integer();
    now.times = timesLeft();
    now.cheers = _club.training.cheers;
    now.speed = speedOf(_config, now.cheers);
    now.star = _club.training.star;
    for (int more = now.cheers + 1; more <= static_cast<int>(_config.getKeysOfTable("ClubSpeedUp").size()); ++more)
      if (speedOf(_config, more) > now.speed) {
        now.next = {more, speedOf(_config, more)};
        break;
      }
    return now;
  }

  // --- cheers
  std::int64_t timesLeft() const {
    const Value& left = _player.at(kTimesLeft);
    return left.isNull() ? _config.constant("Club_TrainBoostTimes").integer() : left.integer();
  }

  bool mayCheer(const std::string& rid) const {
    if (rid == _player.roleId() || !_club.members.contains(rid)) return false;
    const auto found = _club.training.cheered.find(rid);
    return found == _club.training.cheered.end() ||
           std::ranges::find(found->second, _player.roleId()) == found->second.end();
  }
  /// Role id of the member for whom the fewest others have cheered today, real players first. "" when the player has
  /// already cheered for everybody.
  std::string leastCheered() const {
    std::string best;
    std::pair<bool, std::size_t> least;
    for (const auto& [rid, member] : _club.members) {
      const std::pair cheers(Neighbours::isNeighbour(rid), cheersOf(rid));
      if (mayCheer(rid) && (best.empty() || cheers < least)) {
        best = rid;
        least = cheers;
      }
    }
    return best;
  }
  std::size_t cheersOf(const std::string& rid) const {
    const auto found = _club.training.cheered.find(rid);
    return found == _club.training.cheered.end() ? 0 : found->second.size();
  }
  Value cheer(const std::string& rid) {
    ClubTraining& training = _club.training;
    const int counts = rid == training.star ? 2 : 1;
    _player.set(kTimesLeft, timesLeft() - 1);
    training.cheered[rid].push_back(_player.roleId());
    addCheers(counts);
    if (Neighbours::isNeighbour(rid))
      _server.get<Neighbours>().addNews({.roleId = rid, .occasion = "ThanksCheer", .room = _club.id});
    if (PlayerData* mate = Neighbours::isNeighbour(rid) ? nullptr : _server.player(rid)) {
      Training(_server, *mate, _club).addMinutes(counts * _config.constant("Club_TrainBoostMinutes").number());
      mate->push(kPushTrainChange, {});
    }
    return give(_player, rowOfCheers(_config, training.cheers)["Reward"].view());
  }
  void addCheers(int cheers) {
    ClubTraining& training = _club.training;
    const int before = speedOf(_config, training.cheers);
    training.cheers += cheers;
    if (const int speed = speedOf(_config, training.cheers); speed != before) training.speeds.push_back({_now, speed});
  }

 private:
  static std::string pathOf(int place) { return kSpots + std::to_string(place); }
  Server& _server;
  PlayerData& _player;
  Club& _club;
  ConfigReader& _config;
  std::int64_t _now;
};

/// Begins the club's day. Neighbours cheer for all members together, the more often the more active they are.
void beginDay(Server& server, Club& club) {
  ConfigReader& config = server.world().config();
  const auto& town = server.get<Neighbours>();
  double cheers = 0;
  for (const auto& [rid, member] : club.members)
    if (const Neighbour* neighbour = town.neighbour(rid)) cheers += 2 * neighbour->zeal(town.age());
  ClubTraining& training = club.training;
  // Yesterday's cheers end when the game day begins, even if this runs hours later.
  const std::int64_t morning = server.get<Clubs>().todayBegan();
  std::erase_if(training.speeds,
                // Speeds later than this morning come from a day when the clock was wrong.
                [&](const ClubTraining::Speed& speed) {
                  return speed.since < morning - TimeUtil::kDaySeconds || speed.since > morning;
                });
  training.cheered.clear();
  training.star.clear();
  training.cheers = static_cast<int>(cheers);
  training.speeds.push_back({morning, speedOf(config, training.cheers)});
}

/// Gives the player's heroes minutes of training for his share of the neighbours' cheers.
void addNeighboursCheers(Server& server, PlayerData& player) {
  auto& clubs = server.get<Clubs>();
  auto club = clubs.of(player);
  if (!club) return;
  const auto people =
      std::ranges::count_if(club->members, [](const auto& one) { return !Neighbours::isNeighbour(one.first); });
  // The most cheers that such a share can have.
  constexpr int kMost = 6;
  const double share = std::min<double>(kMost, floorFixed(club->training.cheers / static_cast<double>(people)));
  Training(server, player, *club)
      .addMinutes(share * server.world().config().constant("Club_TrainBoostMinutes").number());
}

/// Corrects training that began later than now, because the clock was wrong: it begins now. Otherwise the hero would
/// earn no exp until then.
void correctWrongDates(PlayerData& player) {
  const std::int64_t now = player.world().get<TimeUtil>().now();
  const Value spots = player.at(kTraining)["spots"];
  for (const auto& [place, spot] : spots.members())
    if (spot["since"].integer() > now) player.set(kSpots + std::string(place) + ".since", now);
}

Trained trainingNow(Server& server, PlayerData& player, Club& club) {
  return {Training(server, player, club).describe()};
}

/// A page of the members whom the player can cheer for: real players before neighbours, the fewest cheers first.
Rows memberBoard(Server& server, PlayerData& player, Club& club, const Page& asked) {
  const Training training(server, player, club);
  std::vector<std::pair<std::pair<bool, std::size_t>, std::string>> order;
  for (const auto& [rid, member] : club.members)
    if (rid != player.roleId())
      order.emplace_back(std::pair(Neighbours::isNeighbour(rid), training.cheersOf(rid)), rid);
  std::ranges::sort(order);
  const auto row = [&](std::size_t place) {
    const std::string& rid = order[place].second;
    Value row = server.get<Friends>().card(rid);
    row.set("cheers", training.cheersOf(rid));
    row.set("cheered", !training.mayCheer(rid));
    row.set("star", rid == club.training.star);
    return row;
  };
  return {.lb = clubPage(asked, order.size(), row)};
}

/// Cheers for the member `rid`, or when that is "", `times` times for the member with the fewest cheers.
AnswerTo<Trained> cheerSome(Server& server, PlayerData& player, Club& club, const std::string& rid, int times) {
  if (!rid.empty() && !club.members.contains(rid)) return codes::kBadRequest;
  Training training(server, player, club);
  if (training.timesLeft() < 1) return codes::kNoTimesLeft;
  Value rewards = Value::list();
  for (int i = 0; i < times && training.timesLeft() > 0; ++i) {
    const std::string mate = rid.empty() ? training.leastCheered() : rid;
    if (!training.mayCheer(mate)) break;
    append(rewards, training.cheer(mate));
  }
  if (rewards.empty()) return codes::kAlreadyDone;
  server.get<Clubs>().keep(club);
  return Trained{training.describe(), rewards};
}

AnswerTo<Trained> putHero(Server& server, PlayerData& player, Club& club, const Trainee& asked) {
  Training training(server, player, club);
  if (asked.spot < 1 || asked.spot > training.places() || !player.world().get<HeroList>().getHeroById(asked.heroId))
    return codes::kBadRequest;
  for (int other = 1; other <= training.places(); ++other)
    if (other != asked.spot && training.spot(other).heroId == asked.heroId) return codes::kAlreadyDone;
  training.put(asked.spot, asked.heroId);
  return trainingNow(server, player, club);
}

AnswerTo<Trained> takeHero(Server& server, PlayerData& player, Club& club, const TrainSpot& asked) {
  Training training(server, player, club);
  if (training.spot(asked.spot).heroId.empty()) return codes::kBadRequest;
  training.take(asked.spot);
  return trainingNow(server, player, club);
}

AnswerTo<Trained> buySpot(Server& server, PlayerData& player, Club& club) {
  const Training training(server, player, club);
  const Value& price = training.price();
  if (price.isNull()) return codes::kLevelLimit;
  if (const int code = spend(player, {{std::string(CurrencyIdKind::kDiamond), price.integer()}})) return code;
  player.set(kTraining + ".bought", training.bought() + 1);
  return trainingNow(server, player, club);
}

AnswerTo<Trained> chooseStar(Server& server, PlayerData& player, Club& club, const OfPlayer& asked) {
  if (club.positionOf(player.roleId()) != ClubPosition::kProprieter) return kNotAllowed;
  if (!club.members.contains(asked.rid)) return codes::kBadRequest;
  club.training.star = asked.rid;
  server.get<Clubs>().keep(club);
  return trainingNow(server, player, club);
}

CheeredBy whoCheered(Server& server, PlayerData&, const Club& club, const OfPlayer& asked) {
  CheeredBy names;
  if (const auto found = club.training.cheered.find(asked.rid); found != club.training.cheered.end())
    for (const std::string& rid : found->second) names.cheered.push_back(server.get<Neighbours>().resident(rid).name);
  return names;
}

}  // namespace

void clubTraining(Server& server) {
  handleMember(server, kTrainInfo, trainingNow);
  handleMember(server, kChangeTrainTeam, putHero);
  handleMember(server, kLeaveTrain, takeHero);
  handleMember(server, kBuyTrainSpot, buySpot);
  handleMember(server, kTrainStar, chooseStar);
  handleMember(server, kBoostPlayer, [](Server& server, PlayerData& player, Club& club, const OfPlayer& asked) {
    return cheerSome(server, player, club, asked.rid, 1);
  });
  handleMember(server, kAutoBoostOnce,
               [](Server& server, PlayerData& player, Club& club) { return cheerSome(server, player, club, "", 1); });
  handleMember(server, kAutoBoostAll,
               [](Server& server, PlayerData& player, Club& club) { return cheerSome(server, player, club, "", 100); });
  handleMember(server, kTrainBoard, memberBoard);
  handleMember(server, kTrainBoostInfo, whoCheered);
  handleMember(server, kTrainBoostInfo2, whoCheered);
  auto& clubs = server.get<Clubs>();
  clubs.onLeaving([&server](PlayerData& player, Club& club) { Training(server, player, club).takeAll(); });
  clubs.onClubDay([&server](Club& club) { beginDay(server, club); });
  server.onNewDay([&server](PlayerData& player) { addNeighboursCheers(server, player); });
  server.onLogin(correctWrongDates);
  resetBy(server, "Club_TrainBoostTimes", kTimesLeft);
}

}  // namespace qel
