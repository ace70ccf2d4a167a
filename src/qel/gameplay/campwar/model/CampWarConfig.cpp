/*
 * Small rules and texts of the Seat War that need no game state of their own: the price of a
 * march, the time for turning back, and names for camps, seats and time spans.
 */
#include "qel/gameplay/campwar/model/CampWarConfig.h"

#include "common/Number.h"
#include "config/ConfigReader.h"
#include "config/Strings.h"
#include "legs/TimeUtil.h"
#include "qel/gameplay/campwar/model/CampWarArmy.h"
#include "qel/gameplay/campwar/model/SeatHall.h"

namespace qel {

std::string campWarCampName(CampWarGameModeType mode, std::string_view campId) {
  // "camp_3" gives "3". Without an underscore, npos + 1 wraps to 0 and the whole id is used.
  const std::string number(campId.substr(campId.rfind('_') + 1));
  return mode == CampWarGameModeType::kCampMode ? "Group" + number + "_Name" : "CampWar_Cross_Group" + number + "_Name";
}

std::int64_t campWarOil(World& world, const SeatHall& hall, const CampWarArmy& army) {
  if (army.to < 0 || hall.seat(army.to).home) return 0;
  const Value& rules = world.config().constant("GB_Rules");
  // The division drops a started step: with StepSeconds 60 and StepOil 5, a march of 150 s counts
  // 2 steps and costs 10.
  return (army.end - army.start) / (rules["StepSeconds"].integer() * 1000) * rules["StepOil"].integer();
}

bool hasCampWarArmyJustLeft(World& world, const CampWarArmy& army) {
  return world.serverMillis() - army.start <= world.config().constant("CampWar_PVE_RetreatTime").integer() * 1000;
}

std::string CampWarGetFormatTextByLogic(double x, double y) {
  return "(" + numberText(floorFixed(x)) + "," + numberText(floorFixed(y)) + ")";
}

std::string campWarSeatName(World& world, int key, bool twoLines) {
  // A seat's key is x * 1000 + y, so 3005 gives "(3,5)".
  return world.strings().get(world.config().constant("GB_PointName")[std::to_string(key)].text()) +
         world.strings().get(twoLines ? "GBC_Xword_2" : "GBC_Xword_1") +
         CampWarGetFormatTextByLogic(key / 1000, key % 1000);
}

std::string CampWarGetTimeText(World& world, double seconds) {
  // 90061 seconds are 1 day and 3661 seconds, shown as 01:01:01 after the day.
  const double whole = floorFixed(seconds), days = floorFixed(whole / TimeUtil::kDaySeconds);
  const std::string first = days < 1 ? "" : world.strings().get("SHOP_REFRESH_TIME_TEXT", Value::map({{"day", days}}));
  return first + " " + TimeUtil::formatTime("${HH}:${MM}:${SS}", whole - days * TimeUtil::kDaySeconds);
}

}  // namespace qel
