#pragma once

#include <memory>

#include "engine/Node.h"

namespace qel {

class BaseViewMediator;
class Client;
struct ViewFrame;
struct ViewInfo;

/// A view on the screen: its layout, and the mediator that leads it. Transitions move this node and leave the layout
/// alone. The mediator ends before its nodes, so that it may use them to the last.
class ViewNode : public Node {
 public:
  /// Loads the layout and makes the mediator. The caller calls onRegister and what follows in the mediator's life.
  static ViewNode& make(Client& client, const ViewInfo& info, Node& parent, int z = 0);
  static ViewNode& of(const BaseViewMediator& mediator);
  ~ViewNode() override;

  BaseViewMediator& mediator() const { return *_mediator; }
  /// Ends the view: calls onRemove, ends all callbacks of the mediator, and frees the node at the end of the frame.
  void end();

 private:
  std::unique_ptr<BaseViewMediator> _mediator;
};

}  // namespace qel
