/*
 * Declares a stage picture that ignores touches, and whose image a story can exchange with the
 * action "changeTexture".
 */
#pragma once

#include <string>

#include "story/StageNode.h"

namespace qel {

class Sprite;

/// A picture on the stage.
class ImageNode : public StageNode {
 public:
  struct Config : StageNodeProps {
    std::string image;
    template <class F>
    void fields(F& f) {
      // The common properties are listed too, or a config would lose them, among them the size.
      StageNodeProps::fields(f);
      f("image", image);
    }
  };
  struct Change {
    std::string image;
    FIELDS(image)
  };
  ImageNode(RootNode& scene, std::string id, const Config& config);
  void changeTexture(const Change& args);

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  Sprite& _sprite;
};

}  // namespace qel
