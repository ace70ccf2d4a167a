#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/campwar/model/CampWarArmy.h"
#include "qel/gameplay/campwar/model/CampWarTechnology.h"
#include "server/neighbours/Contest.h"

namespace qel {

struct SeatCamp {
  struct Notice {
    std::string releasePerson, notice;
    std::int64_t createTime = 0;
    template <class F>
    void fields(F& f) {
      f("releasePerson", releasePerson), f("notice", notice), f("createTime", createTime);
    }
  };
  double points = 0;
  int goal = -1;  // a place
  bool named = false;  // by a title holder: the neighbours don't choose another one
  std::vector<int> hold;
  std::vector<std::string> titles;  // who has them, the highest first
  CampWarTechnology::SharedLevels techs;
  std::string recommended;
  Notice notice;
  template <class F>
  void fields(F& f) {
    f("points", points), f("goal", goal), f("named", named), f("hold", hold), f("titles", titles), f("techs", techs);
    f("recommended", recommended), f("notice", notice);
  }
};

/// The one hall that the whole town shares, from Monday to Monday. Times are server milliseconds.
struct SeatWeek {
  /// Neighbours who come after somebody's army.
  struct Follow {
    std::int64_t time = 0;
    int camp = 0, to = -1;
    bool done = false;  // remembered for an hour: so many follow, and no more
    template <class F>
    void fields(F& f) {
      f("time", time), f("camp", camp), f("to", to), f("done", done);
    }
  };
  std::int64_t monday = 0;  // when it began
  std::int64_t time = 0;    // until then everything has happened
  std::int64_t slot = 0;    // when neighbours march next
  int season = 1, week = 1;
  bool dark = true;         // Monday: nobody marches
  std::string seasonId, mapId;
  double middle = 0;  // the middle strength of the people, by which companies are drafted
  int rung = 0;       // bells of this week
  std::int64_t fights = 0;
  std::vector<int> owners;  // a camp for each place
  std::vector<int> found;   // places under which somebody has looked
  std::vector<SeatCamp> camps;
  std::map<std::string, CampWarArmy> armies;  // by their keys
  std::map<std::string, CampWarMember> members;
  std::vector<Follow> follows;
  template <class F>
  void fields(F& f) {
    f("monday", monday), f("time", time), f("slot", slot), f("season", season), f("week", week), f("dark", dark);
    f("seasonId", seasonId), f("mapId", mapId), f("middle", middle), f("rung", rung), f("fights", fights);
    f("owners", owners), f("found", found), f("camps", camps), f("armies", armies), f("members", members);
    f("follows", follows);
  }

  SeatCamp& camp(int number) { return camps.at(static_cast<std::size_t>(number - 1)); }
  const SeatCamp& camp(int number) const { return camps.at(static_cast<std::size_t>(number - 1)); }
  int owner(int place) const { return owners.at(static_cast<std::size_t>(place)); }
  /// How many seats it holds, its home not among them.
  int seats(int camp) const { return static_cast<int>(std::count(owners.begin(), owners.end(), camp)) - 1; }
};

/// A person's army as it stood at its last departure or visit: a fight loads nobody.
struct SeatTeam {
  Value data;  // as battlePlayerData gives it
  template <class F>
  void fields(F& f) {
    f("data", data);
  }
};

struct SeatFight {
  ContestFight fight;
  int xy = 0;
  int usher = 0;    // CampPlayerNameType of a defender who is nobody in person
  int readers = 0;  // people who have it among their reports
  template <class F>
  void fields(F& f) {
    f("fight", fight), f("xy", xy), f("usher", usher), f("readers", readers);
  }
};

}  // namespace qel
