#pragma once

#include <string>
#include <string_view>

#include "engine/Geometry.h"

namespace qel {

class Figure;

/// What marks over a head and words change in a face.
class FaceOwner {
 public:
  virtual ~FaceOwner() = default;
  /// "anger", "sweats" ...; "" gives the own face back.
  void setMark(std::string_view mark);
  /// Where a mark hangs, in the parent's space of the node.
  virtual Vec2 overHead() const = 0;
  Figure& figure() const { return *_figure; }

 protected:
  Figure* _figure = nullptr;
  // What the mark makes of the face.
  std::string _eyes, _mouth;
};

}  // namespace qel
