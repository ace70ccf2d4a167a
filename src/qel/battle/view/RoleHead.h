#pragma once

#include <string>

#include "qel/battle/view/RolePlusWidget.h"

namespace qel {

class Bar;
class Label;
class Showpiece;

/// A hero's head beside its cards, with its flair, and what it tells when its Showpiece goes.
class RoleHead : public Node {
 public:
  RoleHead(Vec2 place, const RolePlusWidget::Table& table);
  /// That may be tapped.
  Node& portrait();
  /// Its Showpiece goes now.
  bool isReady() const;
  /// For its words.
  void setRoom(float width);
  void refresh(const RolePlusWidget::Moment& now);

 private:
  const Vec2 _place;
  const RolePlusWidget::Table& _table;
  Bar* _flair;
  Showpiece* _portrait;
  Label* _words;
  // Whose head shows.
  std::string _figure;
  // Its flair, so that this is heard once.
  bool _isFull = false;
  // Was tapped, and comes by itself.
  bool _isPromised = false;
};

}  // namespace qel
