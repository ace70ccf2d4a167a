#pragma once

#include <string>

#include "story/StageNode.h"

namespace qel {

/// A sound, which ends with the scene at the latest.
class AudioNode : public StageNode {
 public:
  struct Config : StageNodeProps {
    // An id of the table "Sound"; by default the node's own.
    std::string fileName;
    template <class F>
    void fields(F& f) {
      StageNodeProps::fields(f);
      f("fileName", fileName);
    }
  };
  struct Play {
    bool isLoop = false;
    FIELDS(isLoop)
  };
  AudioNode(RootNode& scene, std::string id, const Config& config);
  void play(const Play& args);
  void stop();
  void pause();
  void resume();

  static const ActionTable& table();
  const ActionTable& actions() const override { return table(); }

 private:
  std::string _sound;
  int _playback = -1;
};

}  // namespace qel
