/*
 * Converts between the server's places, the positions as this player sees them, and pixels of the
 * picture. A place becomes a key, a logic position and then a pixel; placeAt goes the same way
 * back. The hall and the player's camp are read from the game at each call.
 */
#include "qel/gameplay/campwar/view/map/CampWarMapContext.h"

#include <cmath>

#include "config/ConfigReader.h"
#include "qel/base/Client.h"

namespace qel {

CampWarMapContext::CampWarMapContext(Client& client, const CampWarGame& game) : client(client), game(game) {
  ConfigReader& config = client.world().config();
  const auto sizeOf = [](const Value& size) {
    return Size{static_cast<float>(size["width"].number()), static_cast<float>(size["height"].number())};
  };
  cellSize = sizeOf(config.constant("CampWar_CellSize"));
  // The picture is larger than the hall in its middle, so that the player can look at the hall's corners.
  mapSize = {3146, 1573};
  viewScale = 1 / static_cast<float>(config.constant("GB_CampScrollSmallScale").number());
}

SeatPosition CampWarMapContext::logicOf(int place) const {
  // The key packs both coordinates: 3004 is x = 3, y = 4.
  const int key = game.getHall().seat(place).key;
  return CampWarChangeShowPosData(key / 1000, key % 1000, game.getMyCampId(), dimension());
}

// A step in x goes right and down, a step in y right and up, each by half a cell. In a hall of 7,
// (3, 3) gives the middle of the picture, (1573, 786.5).
Vec2 CampWarMapContext::getPixelByLogic(float x, float y) const {
  const auto last = static_cast<float>(dimension() - 1);
  return {(mapSize.width + (x + y - last) * cellSize.width) / 2, (mapSize.height + (y - x) * cellSize.height) / 2};
}

Vec2 CampWarMapContext::pixelOf(int place) const {
  const SeatPosition at = logicOf(place);
  return getPixelByLogic(static_cast<float>(at.x), static_cast<float>(at.y));
}

// Solves getPixelByLogic for x and y: `across` is x + y and `up` is y - x. With across = 6.2 and
// up = 0.4, x = 2.9 and y = 3.3, which both round to 3.
int CampWarMapContext::placeAt(Vec2 pixel) const {
  const float across = (2 * pixel.x - mapSize.width) / cellSize.width + static_cast<float>(dimension() - 1);
  const float up = (2 * pixel.y - mapSize.height) / cellSize.height;
  const auto x = static_cast<int>(std::lround((across - up) / 2)), y = static_cast<int>(std::lround((across + up) / 2));
  if (x < 0 || y < 0 || x >= dimension() || y >= dimension()) return -1;
  const SeatPosition seat = campWarServerPosition(x, y, game.getMyCampId(), dimension());
  return game.getHall().placeOf(1000 * seat.x + seat.y);
}

}  // namespace qel
