#pragma once

#include <string>

#include "qel/gameplay/campwar/view/map/CampWarLayerBase.h"

namespace qel {

/// "seatChair2": what stands on a seat, in the colour of whoever holds it; 0 is nobody.
std::string seatPictureOf(const SeatHall::Seat& seat, int camp);
/// Where that stands, from the middle of the floor.
Rect furnitureAreaOf(const SeatHall::Seat& seat);

/// Floors in the colours of who holds them, and the runners in the aisles.
class CampWarGridLayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;
  /// A new camp turns the floor over.
  void flip(int place);
  /// The own camp's seats rise one after another, from home on. Gives the seconds it takes.
  float runGoInAnim();

 protected:
  void showGrid(Node& on, int place) override;
};

/// Chairs, boxes and rails. From near whoever looks out of them, with health below, and what the seat pays: all that
/// a box in front may hide.
class CampWarBuildingLayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;

 protected:
  void showGrid(Node& on, int place) override;

 private:
  void showSitters(Node& on, int place);
  void showRails(Node& on, int place, bool inFront);
};

/// Bells that ring next, and what somebody has lost under a seat.
class CampWarItemLayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;

 protected:
  void showGrid(Node& on, int place) override;
};

/// The lit edge of the chosen seat.
class CampWarClickLayer : public CampWarLayerBase {
 public:
  using CampWarLayerBase::CampWarLayerBase;
  void refresh() override;
};

/// Swords over a seat where somebody fights, and paper that flies when it is taken.
class CampWarGridEffectLayer : public CampWarLayerBase {
 public:
  using CampWarLayerBase::CampWarLayerBase;
  void refresh() override {}
  void fight(int place) { play(place, "seatFight_zhenyingzhan"); }
  void taken(int place) { play(place, "seatTaken_zhenyingzhan"); }

 private:
  void play(int place, const char* clip);
};

/// The camp's flags, and from near the names that people use.
class CampWarUILayer : public CampWarSeatLayer {
 public:
  using CampWarSeatLayer::CampWarSeatLayer;

 protected:
  void showGrid(Node& on, int place) override;
};

}  // namespace qel
