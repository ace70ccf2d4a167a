#pragma once

#include <functional>
#include <string>

#include "engine/Geometry.h"
#include "qel/gameplay/campwar/model/CampWarGame.h"

namespace qel {

class Client;

/// What the parts of the hall's picture share: the hall, where its seats stand in the picture, and what is chosen.
///
/// A place is the server's; a logic position is that of the same seat as this player sees the hall, with the own home
/// in front. Pixels count from the lower left corner of the picture, before the camera scales it.
struct CampWarMapContext {
  CampWarMapContext(Client& client, const CampWarGame& game);

  Client& client;
  const CampWarGame& game;
  Size cellSize, mapSize;
  /// The scale of the seats' nodes: while the whole hall is shown, one of their pixels is one of the screen's.
  float viewScale = 1;
  /// Near enough for faces, health and names.
  bool isNear = false;
  // The chosen place, or -1.
  int chosen = -1;
  // The team key of the chosen army; "" for none.
  std::string chosenArmy;

  /// Changes when all seats have to be drawn elsewhere: in another hall, or from another camp's side.
  std::string layoutId() const { return game.getMapData().getMapId() + game.getMyCampId(); }
  int dimension() const { return game.getHall().dimension(); }
  SeatPosition logicOf(int place) const;
  /// Fractions lie between seats.
  Vec2 getPixelByLogic(float x, float y) const;
  Vec2 pixelOf(int place) const;
  /// The seat at a pixel, or -1.
  int placeAt(Vec2 pixel) const;
};

}  // namespace qel
