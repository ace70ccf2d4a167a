/*
 * Turns the mark over a head into a pair of eyes and mouth and sets them on the figure. The pair
 * is also kept in _eyes and _mouth for deriving classes, which have to set _figure before the
 * first mark.
 */
#include "story/nodes/FaceOwner.h"

#include <algorithm>
#include <array>

#include "engine/Figure.h"

namespace qel {

namespace {

struct Face {
  std::string_view mark, eyes, mouth;
};
constexpr std::array<Face, 9> kFaces{{{"anger", "fierce", "shout"},
                                      {"speechless", "closed", "flat"},
                                      {"questionMask", "wide", "flat"},
                                      {"twoExclamationPoint", "wide", "shout"},
                                      {"habijabi", "fierce", "wobble"},
                                      {"sweats", "wide", "wobble"},
                                      {"music", "shut", "smile"},
                                      {"intAndQuesMask", "wide", "shout"},
                                      {"love", "bright", "grin"}}};

}  // namespace

void FaceOwner::setMark(std::string_view mark) {
  // The mark only has to begin with a known name, so "sweats2" would find "sweats". Any other mark
  // gives "" for both parts.
  const auto face = std::ranges::find_if(kFaces, [mark](const Face& known) { return mark.starts_with(known.mark); });
  _eyes = face == kFaces.end() ? "" : face->eyes;
  _mouth = face == kFaces.end() ? "" : face->mouth;
  _figure->setFace(_eyes, _mouth);
}

}  // namespace qel
