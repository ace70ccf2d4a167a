#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "qel/gameplay/campwar/model/CampWarArmy.h"
#include "qel/gameplay/campwar/model/CampWarMember.h"
#include "qel/gameplay/campwar/model/CampWarTechnology.h"
#include "server/neighbours/Contest.h"

namespace qel {

// What the server keeps of the Seat War. Each record is as small as what changes at once: a person's request touches
// the person, their armies, and the hall only where something happens in it.

/// The one hall that the whole town shares, from Monday to Monday. Times are server milliseconds.
struct SeatWeek {
  /// Neighbours who come after somebody's army.
  struct Follow {
    std::int64_t time = 0;
    int camp = 0, to = -1;
    // The person who marched first.
    std::string leader;
    // Remembered for an hour: so many follow, and no more.
    bool done = false;
    FIELDS(time, camp, to, leader, done)
  };
  /// Something that lay under a seat, for everybody of the camp that marched this week.
  struct Found {
    int place = 0, camp = 0;
    FIELDS(place, camp)
  };
  // When it began
  std::int64_t monday = 0;
  // When something last happened in it, and when neighbours march next.
  std::int64_t happened = 0, slot = 0;
  int season = 1, week = 1;
  // Monday: nobody marches
  bool dark = true;
  std::string seasonId, mapId;
  // Bells of this week.
  int rung = 0;
  // Ever
  std::int64_t fights = 0;
  // A camp for each place.
  std::vector<int> owners;
  // 1 for seats whose camp can walk home from them: only they earn something.
  std::vector<int> linked;
  // Of each camp, until `counted`
  std::vector<double> points;
  std::int64_t counted = 0;
  // Army: place
  std::map<std::string, int> sitting;
  // Army: when it arrives.
  std::map<std::string, std::int64_t> marching;
  // As strong as a coat on a chair, then by the level of a free seat.
  std::vector<CampWarArmy> ushers;
  std::vector<Found> found;
  std::vector<Follow> follows;
  FIELDS(monday, happened, slot, season, week, dark, seasonId, mapId, rung, fights, owners, linked, points, counted,
         sitting, marching, ushers, found, follows)

  int owner(int place) const { return owners.at(static_cast<std::size_t>(place)); }
  bool isLinked(int place) const { return linked.at(static_cast<std::size_t>(place)) != 0; }
  /// How many seats it holds, its home not among them.
  int seats(int camp) const { return static_cast<int>(std::ranges::count(owners, camp)) - 1; }
};

/// What a camp has beside its seats.
struct SeatCamp {
  struct Notice {
    std::string releasePerson, notice;
    std::int64_t createTime = 0;
    FIELDS(releasePerson, notice, createTime)
  };
  // A place
  int goal = -1;
  // By a title holder: the neighbours don't choose another one.
  bool named = false;
  std::vector<int> hold;
  // Role ids of who bears a title, the highest first.
  std::vector<std::string> titles;
  CampWarTechnology::SharedLevels techs;
  // Of other seasons, as Lived.h keeps what a date has begun.
  Value left;
  std::string recommended;
  Notice notice;
  // This week's neighbours, as armies.
  std::vector<std::string> company;
  // The camp's latest fights, the newest first.
  std::vector<std::int64_t> reports;
  FIELDS(goal, named, hold, titles, techs, left, recommended, notice, company, reports)
};

/// A person's army as it stood at its last departure or visit: a fight loads nobody.
struct SeatTeam {
  // As battlePlayerData gives it.
  Value data;
  FIELDS(data)
};

struct SeatFight {
  ContestFight fight;
  int xy = 0;
  // CampPlayerNameType of a defender who is nobody in person.
  int usher = 0;
  // Nobody else sat there, and the victor stayed.
  bool taken = false;
  // Lists of reports that have it.
  int readers = 0;
  FIELDS(fight, xy, usher, taken, readers)
};

/// The letter of a season's end, until its reader is here.
struct SeatFarewell {
  Value about;
  // Goods from his can, in letters of earlier versions.
  std::int64_t left = 0;
  FIELDS(about, left)
};

/// Letters to a whole camp, the latest last: for members who have not been here since.
struct SeatPost {
  struct Letter {
    // Server ms; no two have the same.
    std::int64_t time = 0;
    std::string author, text;
    FIELDS(time, author, text)
  };
  std::vector<Letter> letters;
  FIELDS(letters)
};

}  // namespace qel
