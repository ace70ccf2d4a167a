/*
 * Builds the stage nodes that a story script drives by name: pictures, scenery, a camera, skip
 * buttons, passing strips and sounds. Each table() maps the script's action names to methods of
 * its node. Actions that take time get a done callback and return a Stop that breaks them off. The
 * camera draws nothing; it moves and scales the stage render node of the root, with one tag for
 * position and one for zoom, so that both can run together. Every position it sets goes through
 * within().
 */
#include "story/nodes/SceneNodes.h"

#include <algorithm>
#include <array>

#include "engine/Action.h"
#include "engine/Layout.h"
#include "engine/Pictures.h"
#include "engine/Stage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Sprite.h"
#include "qel/gameplay/common/IconFactory.h"
#include "qel/base/ScreenLayers.h"
#include "qel/base/StatisticSystem.h"
#include "qel/utils/Audio.h"
#include "story/RootNode.h"
#include "story/StoryAgent.h"
#include "story/StoryContext.h"
#include "story/StoryDirector.h"

namespace qel {

// --- pictures

ImageNode::ImageNode(RootNode& scene, std::string id, const Config& config)
    : StageNode(scene, std::move(id)), _sprite(make<Sprite>()) {
  setTouchable(false);
  // The size has to be set before the first changeTexture(), which chooses the picture by it. A
  // list without exactly two numbers leaves the size as it was.
  if (config.size.size() == 2) setSize({config.size[0], config.size[1]});
  changeTexture({config.image});
}

// A node with a height gets an icon made for that height, and one without takes the picture as it
// comes.
void ImageNode::changeTexture(const Change& args) {
  // Cut papers are painted as large as they show.
  const bool sized = size().height > 0;
  _sprite.setPicture(sized ? Pictures::icon(args.image, size().height) : Pictures::get(args.image));
  // From here on the node has a height of its own, so the next change fits the new picture to it.
  if (!sized) setSize(_sprite.size());
  _sprite.setPosition(size().width / 2, size().height / 2);
}

const ActionTable& ImageNode::table() {
  static const ActionTable kActions{{"changeTexture", actions::make(&ImageNode::changeTexture)}};
  return kActions;
}

// This node draws nothing itself; the image goes to the scene as its new place.
void BackgroundNode::changeTexture(const ImageNode::Change& args) { getScene().setPlace(args.image); }

const ActionTable& BackgroundNode::table() {
  static const ActionTable kActions{{"changeTexture", actions::make(&BackgroundNode::changeTexture)}};
  return kActions;
}

ItemIconNode::ItemIconNode(RootNode& scene, std::string id, const Config& config) : StageNode(scene, std::move(id)) {
  add(client().get<IconFactory>().createIcon(config.itemId, 0, {.tips = false}));
}

// --- the camera

Vec2 CameraNode::within(Vec2 position, float scale) const {
  // At scale s the stage is wider than the screen by (s - 1) times the screen, half of it on each
  // side. With a screen 1000 wide and scale 1.5 there is room for 250, so x stays between 250 and
  // 750; at scale 1 it is held at 500. The max keeps the room from falling below 0, which would
  // swap the bounds of clamp.
  const Size screen = getScene().size();
  const Vec2 middle{screen.width / 2, screen.height / 2};
  const float x = std::max(0.0f, (scale - 1) * screen.width / 2), y = std::max(0.0f, (scale - 1) * screen.height / 2);
  return {std::clamp(position.x, middle.x - x, middle.x + x), std::clamp(position.y, middle.y - y, middle.y + y)};
}

namespace {
// Drops the part of a way that the move type excludes: a vertical move loses x, a horizontal one
// loses y, and kBoth keeps both.
Vec2 along(CameraMoveType type, Vec2 way) {
  return {type == CameraMoveType::kVertical ? 0 : way.x, type == CameraMoveType::kHorizontal ? 0 : way.y};
}
}  // namespace

// Moves the stage from `from` along `way`. The limit is applied to each step and not to the way,
// so a way that leads outside rests at the edge until its time is over.
ActionDefinition::Stop CameraNode::pan(Vec2 from, Vec2 way, const Move& args, ActionDefinition::Done done) {
  static constexpr int kTag = 1;
  Node& stage = getScene().getStageRenderNode();
  // A new pan replaces the running one, or both would set the position in turn.
  stage.stopActionsByTag(kTag);
  // A zoom may run at the same time, and the room to move grows with it.
  stage.run(sequence({progress(args.duration,
                               [this, from, way](Node& node, float share) {
                                 node.setPosition(within(from + way * Ease::sine(share), node.scale().x));
                               }),
                      call(std::move(done))})
                .tagWith(kTag));
  return [&stage] { stage.stopActionsByTag(kTag); };
}

// Shifts the stage by the distance between the point and the middle of the screen: on a screen
// 1000 wide, x = 700 moves it by -200.
ActionDefinition::Stop CameraNode::moveTo(const Move& args, ActionDefinition::Done done) {
  const Size screen = getScene().size();
  const Vec2 at = args.position.size() == 2 ? Vec2{args.position[0], args.position[1]} : Vec2{};
  // A later moveBy() then begins where the stage really stands.
  _wanted.reset();
  return pan(getScene().getStageRenderNode().position(),
             along(args.moveType, {screen.width / 2 - at.x, screen.height / 2 - at.y}), args, std::move(done));
}

ActionDefinition::Stop CameraNode::moveBy(const Move& args, ActionDefinition::Done done) {
  const Vec2 by = args.deltaPosition.size() == 2 ? Vec2{args.deltaPosition[0], args.deltaPosition[1]} : Vec2{};
  // With x held between 250 and 750 and the stage at 500, a delta of 400 wants 100 but shows 250.
  // A delta of -400 then starts from 100 and ends at 500 again, where the camera was at first.
  const Vec2 from = _wanted.value_or(getScene().getStageRenderNode().position()), way = along(args.moveType, by * -1);
  _wanted = from + way;
  return pan(from, way, args, std::move(done));
}

ActionDefinition::Stop CameraNode::scaleTo(const Scale& args, ActionDefinition::Done done) {
  // Another number than in pan(), so that neither stops the other.
  static constexpr int kTag = 2;
  Node& stage = getScene().getStageRenderNode();
  stage.stopActionsByTag(kTag);
  const float from = stage.scale().x, to = std::clamp(args.scale, 1.0f, 4.0f);
  stage.run(sequence({progress(args.duration,
                               [this, from, to](Node& node, float share) {
                                 // The scale comes first, because the room to move depends on it.
                                 // While zooming out that room shrinks, and the position has to be
                                 // drawn in with it, or the edge of the stage would show.
                                 node.setScale(from + (to - from) * Ease::sine(share));
                                 node.setPosition(within(node.position(), node.scale().x));
                               }),
                      call(std::move(done))})
                .tagWith(kTag));
  return [&stage] { stage.stopActionsByTag(kTag); };
}

// The step that would bring the node's origin to the middle of the screen, measured where it
// appears now. Empty when the id is empty or the scene finds no such node.
std::optional<Vec2> CameraNode::wayTo(const std::string& id) const {
  const StageNode* node = id.empty() ? nullptr : getScene().getChildById(id);
  if (!node) return {};
  const Vec2 at = getScene().fromWorld(node->toWorld({}));
  return Vec2{getScene().size().width / 2 - at.x, getScene().size().height / 2 - at.y};
}

ActionDefinition::Stop CameraNode::movingshot(const Move& args, ActionDefinition::Done done) {
  // Dropped before the focus is looked up, so an unknown one also ends the old following; update()
  // then finds no way and leaves the stage alone.
  _follows = {};
  const auto way = wayTo(args.focus);
  // With nothing to look at, the action is over at once and the script can go on.
  if (!way) return done(), ActionDefinition::Stop();
  _wanted.reset();
  if (!args.oneshot) _follows = args;
  needUpdates(!args.oneshot);
  return pan(getScene().getStageRenderNode().position(), along(args.moveType, *way), args, std::move(done));
}

// Closes the whole remaining distance at each update, without easing. It waits while the stage has
// actions, so the opening pan and any zoom run to their end first.
void CameraNode::update(float) {
  Node& stage = getScene().getStageRenderNode();
  if (stage.hasActions()) return;
  if (const auto way = wayTo(_follows.focus)) {
    stage.setPosition(within(stage.position() + along(_follows.moveType, *way), stage.scale().x));
  }
}

const ActionTable& CameraNode::table() {
  static const ActionTable kActions{{"moveTo", actions::make(&CameraNode::moveTo)},
                                    {"moveBy", actions::make(&CameraNode::moveBy)},
                                    {"scaleTo", actions::make(&CameraNode::scaleTo)},
                                    {"movingshot", actions::make(&CameraNode::movingshot)}};
  return kActions;
}

// --- ways out

SkipButtonNode::SkipButtonNode(RootNode& scene, std::string id, const Config&) : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/StorySkip.csb"));
  auto& button = child<Button>("btn_skip");
  button.keep(button.tapped().connect([this] { onClickSkip(); }));
}

// Scripts listed in kPoints also report a point; others match no row and are skipped without one.
// The name is compared before skip(), while the scene is still running.
void SkipButtonNode::onClickSkip() {
  constexpr std::array<std::pair<const char*, const char*>, 8> kPoints{{{"ch1_1a_V3", "story_skip_1_1_start"},
                                                                       {"ch1_1b_V3", "story_skip_1_1_end"},
                                                                       {"ch1_3a_V3", "story_skip_1_3_start"},
                                                                       {"ch1_3b_V3", "story_skip_1_3_end"},
                                                                       {"ch1_4a_V3", "story_skip_1_4_start"},
                                                                       {"ch1_4b_V3", "story_skip_1_4_end"},
                                                                       {"ch2_1a_V4", "story_skip_2_1_start"},
                                                                       {"ch2_1b_V4", "story_skip_2_1_end"}}};
  client().get<Audio>().play("Se_Click_Common_1");
  BaseStoryAgent& agent = context().getAgent();
  for (const auto& [script, point] : kPoints)
    if (agent.getCurrentScriptName() == script) client().get<StatisticSystem>().send(point, "guideflow");
  agent.skip();
}

GuideSkipButtonNode::GuideSkipButtonNode(RootNode& scene, std::string id, const Config&)
    : FrontNode(scene, std::move(id)) {
  addFilling(*this, loadLayout("asset/ui/StorySkip.csb"));
  auto& button = child<Button>("btn_skip");
  button.keep(button.tapped().connect([this] { onClickSkip(); }));
  setVisible(false);
}

// May be called again while the button shows: the new wait type replaces the old one, and the
// endless swelling isn't started twice.
void GuideSkipButtonNode::showFor(const std::string& waitType) {
  _waitType = waitType;
  setVisible(true);
  Node& button = child("btn_skip");
  if (!button.hasActions()) button.run(repeatForever(swell(1)));
}

// The script's name is taken first, since both the saved step and the log entry need it, and the
// agent is stopped last.
void GuideSkipButtonNode::onClickSkip() {
  client().get<Audio>().play("Se_Click_Common_1");
  GuideAgent& agent = context().getDirector().getGuideAgent();
  const std::string script = agent.getCurrentScriptName();
  agent.saveGuideStep({script});
  client().get<StatisticSystem>().record(
      LogType::kClient,
      Value::map(
          {{"debugType", "clickSkip"}, {"type", "guideDebug"}, {"waitType", _waitType}, {"scriptName", script}}));
  agent.stop();
}

// --- what goes on by itself

LoopNode::LoopNode(RootNode& scene, std::string id, const Config& config) : StageNode(scene, std::move(id)) {
  const auto sizeOf = [](const std::vector<float>& size) { return size.size() == 2 ? Size{size[0], size[1]} : Size{}; };
  std::vector<LoopWidget::Config> strips;
  for (const Strip& strip : config.loopNodes) {
    // A strip's own values win over those of the node. With a shared speed of 40, a speedRatio of
    // 0.5 gives 20, while a strip speed of 30 stays 30 whatever the ratio. Directions are clamped
    // before the cast, so 0 becomes 1 and 9 becomes 4.
    LoopWidget::Config own{.size = sizeOf(strip.size.size() == 2 ? strip.size : config.size),
                           .interval = strip.interval.value_or(config.interval),
                           .loopDir = static_cast<LoopDir>(std::clamp(strip.loopDir.value_or(config.loopDir), 1, 4)),
                           .res = strip.res,
                           .speed = strip.speed.value_or(config.speed * strip.speedRatio.value_or(1))};
    if (strip.startPos.size() == 2) own.startPos = {strip.startPos[0], strip.startPos[1]};
    strips.push_back(std::move(own));
  }
  // The node owns the group through add(); _group just points to it for the actions.
  _group = &add(std::make_unique<LoopGroupWidget>(sizeOf(config.size), strips));
  setTouchable(false);
}

// "resume" and "pause" are other names for play and stop.
const ActionTable& LoopNode::table() {
  static const ActionTable kActions{{"play", actions::make(&LoopNode::play)},
                                    {"resume", actions::make(&LoopNode::play)},
                                    {"stop", actions::make(&LoopNode::stop)},
                                    {"pause", actions::make(&LoopNode::stop)},
                                    {"reverse", actions::make(&LoopNode::reverse)}};
  return kActions;
}

// The id is copied into the base and not moved, because _sound may need it afterwards.
AudioNode::AudioNode(RootNode& scene, std::string id, const Config& config)
    : StageNode(scene, id), _sound(config.fileName.empty() ? id : config.fileName) {
  atExit([this] { stop(); });
}

// Stops the former playback first: one handle is kept, and a loop whose handle is lost could no
// longer be stopped from here.
void AudioNode::play(const Play& args) {
  stop();
  Audio& audio = client().get<Audio>();
  _playback = args.isLoop ? audio.playLoop(_sound) : audio.play(_sound);
}

void AudioNode::stop() {
  // The handle is given up before the call, so a second stop() finds -1 and does nothing.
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
