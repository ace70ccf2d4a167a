#pragma once

#include <string>
#include <string_view>

#include "engine/Geometry.h"

namespace qel {

class Figure;

/// A node with a figure whose face changes when there is a mark over its head, and when it speaks.
class FaceOwner {
 public:
  virtual ~FaceOwner() = default;
  /// Shows the face that belongs to a mark: "anger", "sweats" ... "" brings back the usual face.
  void setMark(std::string_view mark);
  /// The position of a mark over the head, in the space of the node's parent.
  virtual Vec2 overHead() const = 0;
  Figure& figure() const { return *_figure; }

 protected:
  Figure* _figure = nullptr;
  // The eyes and mouth that belong to the mark; "" for the usual ones.
  std::string _eyes, _mouth;
};

}  // namespace qel
