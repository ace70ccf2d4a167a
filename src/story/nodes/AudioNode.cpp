/*
 * Plays a sound and keeps its handle in _playback, which is -1 when there is none.
 */
#include "story/nodes/AudioNode.h"

#include "qel/base/Client.h"
#include "qel/utils/Audio.h"

namespace qel {

// The id is copied into the base, not moved, because _sound may still need it.
AudioNode::AudioNode(RootNode& scene, std::string id, const Config& config)
    : StageNode(scene, id), _sound(config.fileName.empty() ? id : config.fileName) {
  atExit([this] { stop(); });
}

void AudioNode::play(const Play& args) {
  // Without this the old handle would be overwritten, and a running loop could no longer be
  // stopped.
  stop();
  Audio& audio = client().get<Audio>();
  _playback = args.isLoop ? audio.playLoop(_sound) : audio.play(_sound);
}

void AudioNode::stop() {
  // Clearing the handle makes a second stop() do nothing.
  if (const int playback = std::exchange(_playback, -1); playback >= 0) client().get<Audio>().stop(playback);
}

void AudioNode::pause() { client().get<Audio>().pause(_playback); }

void AudioNode::resume() { client().get<Audio>().resume(_playback); }

const ActionTable& AudioNode::table() {
  static const ActionTable kActions{{"play", actions::make(&AudioNode::play)},
                                    {"stop", actions::make(&AudioNode::stop)},
                                    {"pause", actions::make(&AudioNode::pause)},
                                    {"resume", actions::make(&AudioNode::resume)}};
  return kActions;
}

}  // namespace qel
