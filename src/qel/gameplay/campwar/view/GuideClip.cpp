/*
 * Gives the named sprites of a clip the pictures of the player's camp or of a rival. Names that a
 * clip lacks, or that aren't sprites, are skipped, so one table serves different clips.
 */
#include "qel/gameplay/campwar/view/GuideClip.h"

#include <string>

#include "engine/Pictures.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/campwar/model/SeatHall.h"

namespace qel {
namespace {

struct Paper {
  const char *name, *picture;
  bool own = true;
};
constexpr Paper kPapers[] = {
    {"from", "seatTile"},  {"new", "seatTile"},        {"one", "seatTile"},        {"two", "seatTile"},
    {"three", "seatTile"}, {"home", "seatBox"},        {"chair", "seatChair"},     {"own", "seatChair"},
    {"army", "seatArmy"},  {"old", "seatTile", false}, {"cut", "seatTile", false}, {"rival", "seatChair", false},
};

}  // namespace

void colourGuideClip(Node& clip, int camp) {
  // Camps count from 1; the rival is the next one, and after the last comes 1.
  const int rival = camp % SeatHall::kCamps + 1;
  for (const Paper& paper : kPapers)
    if (auto* shown = dynamic_cast<Sprite*>(clip.find(paper.name)))
      shown->setPicture(Pictures::icon(paper.picture + std::to_string(paper.own ? camp : rival), shown->size().height));
}

}  // namespace qel
