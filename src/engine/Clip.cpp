#include "engine/Clip.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "common/File.h"
#include "common/Json.h"
#include "common/Log.h"
#include "common/Number.h"
#include "engine/ClipMoves.h"
#include "engine/Figure.h"
#include "engine/Layout.h"
#include "engine/Tempo.h"
#include "engine/widgets/Bar.h"

namespace qel {

/// What the file of a clip says; read once.
struct Clip::Movie {
  std::string name;
  float frames = 40;
  float rate = 24;
  std::map<std::string, float, std::less<>> labels;
  Value papers;
  struct Part {
    std::string path;
    ClipMoves moves;
  };
  std::vector<Part> parts;
  bool missing = false;

  static const Movie& of(std::string_view name);
  explicit Movie(std::string_view name);
};

struct Clip::State {
  const Movie& movie;
  // A clip without a file grows to the highest frame that code asks for.
  float frames;
  // The frame at which the clip stands; a fraction lies between two frames.
  float frame = 1;
  float speed = 1;
  // Seconds that have passed, also while the clip stands still. They drive movements that never end.
  float time = 0;
  bool playing = true;
  // The listeners of the present frame have not been called yet.
  bool fresh = true;
  // Grows with every play() and stop(), which tells whether a callback has called one of them.
  int commandCount = 0;
  // The frame at which playTo() stops; 0 for none.
  float lastFrame = 0;
  std::shared_ptr<const Tempo> tempo;

  // A loop that code has set with loop().
  struct Round {
    float last, first;
  };
  std::vector<Round> rounds;
  struct Listener {
    float frame;
    std::unique_ptr<Signal<>> signal;
  };
  // Callbacks may add listeners while reachFrame() goes through this list, but none is ever removed.
  std::vector<Listener> listeners;
  Signal<> ended;
  // Keep the callbacks of atFrame() and atEnd() for as long as the clip lives.
  std::vector<Connection> ownConnections;

  // A child that the clip's data moves.
  struct Paper {
    const ClipMoves* moves;
    std::function<void(const PaperShift&)> shift;
    PaperShift now;
  };
  std::vector<Paper> papers;
  bool endless = false;

  explicit State(const Movie& of) : movie(of), frames(of.frames) {}
};

Clip::Movie::Movie(std::string_view file) : name(file) {
  const std::string path = findDataFile("asset/clips", name + ".json");
  const auto text = path.empty() ? std::nullopt : readFile(path);
  JsonResult read = parseJson(text.value_or(""));
  if (!text) read.error = "there is no such clip";
  if (read && !read.value.isMap()) read.error = "a clip must be an object";
  if (!read) {
    Log("clip").error("{}: {}", name, read.error);
    missing = true;
    return;
  }
  const Value& content = read.value;
  // After a pause a whole second of the clip is played at once, so the number of frames in it is limited.
  constexpr double kMostFrames = 10'000, kFastest = 240;
  frames = static_cast<float>(std::clamp(content["frames"].number(frames), 1.0, kMostFrames));
  rate = static_cast<float>(std::clamp(content["rate"].number(rate), 1.0, kFastest));
  for (const auto& [label, frame] : content["labels"].members())
    labels.emplace(label, static_cast<float>(frame.number(1)));
  papers = Value::map({{"node", ""},
                       {"size", content.has("size") ? content["size"] : Value::list({0, 0})},
                       {"children", content["papers"]}});
  for (const auto& [part, written] : content["moves"].members()) {
    std::string error;
    parts.push_back({std::string(part), ClipMoves::read(written, frames, error)});
    if (!error.empty()) Log("clip").error("{}, {}: {}", name, part, error);
  }
}

const Clip::Movie& Clip::Movie::of(std::string_view name) {
  static std::map<std::string, Movie, std::less<>> movies;
  const auto found = movies.find(name);
  return found != movies.end() ? found->second : movies.emplace(name, Movie(name)).first->second;
}

Clip::Clip(std::string_view name) : _state(std::make_unique<State>(Movie::of(name))) {
  // A clip that contains itself would never end.
  static int depth = 0;
  const struct Deeper {
    Deeper() { ++depth; }
    ~Deeper() { --depth; }
  } deeper;
  const Movie& movie = _state->movie;
  if (depth > 9) {
    Log("clip").error("{}: contains itself", movie.name);
  } else if (!movie.missing) {
    auto papers = buildLayout(movie.papers, movie.name);
    adjustLayout(*papers);
    setSize(papers->size());
    papers->setAnchor({0, 0}).setPosition(0, 0);
    add(std::move(papers));
    bindMoves();
    movePapers();
  }
  needUpdates(true);
}

Clip::~Clip() = default;

void Clip::bindMoves() {
  _state->papers.clear();
  _state->endless = false;
  for (const Movie::Part& part : _state->movie.parts) {
    Node* paper = find(part.path);
    if (!paper) {
      Log("clip").error("{}: moves {}, which is not there", _state->movie.name, part.path);
      continue;
    }
    // Code may move a paper, too, so a movement only adds what has changed since the last frame. A paper that has
    // shrunk or faded to nothing could not be brought back that way, so its own scale and opacity are kept here.
    auto shift = [paper, last = PaperShift{}, scale = paper->scale(),
                  opacity = paper->opacity()](const PaperShift& next) mutable {
      paper->setPosition(paper->position() + next.offset - last.offset);
      if (next.turn != last.turn) paper->setRotation(paper->rotation() + next.turn - last.turn);
      if (next.scale != last.scale) {
        if (last.scale == Vec2{1, 1}) scale = paper->scale();
        paper->setScale({scale.x * next.scale.x, scale.y * next.scale.y});
      }
      if (next.opacity != last.opacity) {
        if (last.opacity == 1) opacity = paper->opacity();
        paper->setOpacity(opacity * next.opacity);
      }
      if (next.percent != last.percent) {
        if (auto* bar = dynamic_cast<Bar*>(paper)) bar->setPercent(next.percent);
      }
      last = next;
    };
    _state->papers.push_back({&part.moves, paper->bind(std::move(shift)), {}});
    _state->endless = _state->endless || part.moves.endless();
  }
}

void Clip::movePapers() {
  for (State::Paper& paper : _state->papers) {
    const PaperShift next = paper.moves->at(_state->frame, _state->movie.rate, _state->time);
    if (next == paper.now) continue;
    paper.now = next;
    paper.shift(next);
  }
}

const std::string& Clip::movie() const { return _state->movie.name; }
bool Clip::playing() const { return _state->playing; }
void Clip::setSpeed(float factor) { _state->speed = std::max(0.0f, factor); }
int Clip::currentFrame() const { return static_cast<int>(_state->frame); }
int Clip::totalFrames() const { return static_cast<int>(_state->frames); }

float Clip::frame(const Frame& frame) const {
  const Movie& movie = _state->movie;
  if (const float* number = std::get_if<float>(&frame)) {
    if (movie.missing) _state->frames = std::max(_state->frames, *number);
    return *number;
  }
  const std::string& label = std::get<std::string>(frame);
  if (const auto found = movie.labels.find(label); found != movie.labels.end()) return found->second;
  if (!movie.missing) Log("clip").error("{}: has no label {}", movie.name, label);
  return 1;
}

void Clip::play() {
  ++_state->commandCount;
  _state->playing = true;
  _state->lastFrame = 0;
}

void Clip::play(Frame from) {
  play();
  _state->frame = std::clamp(frame(from), 0.0f, _state->frames);
  _state->fresh = true;
  movePapers();
}

void Clip::playOnce(Frame from) { playTo(_state->frames, std::move(from)); }

void Clip::playTo(Frame last, Frame from) {
  play(std::move(from));
  _state->lastFrame = frame(last);
}

void Clip::removeAfter(int rounds) {
  if (rounds > 0) atEnd([this, left = rounds]() mutable { --left > 0 ? play(1.0f) : remove(); });
}

void Clip::stop() {
  ++_state->commandCount;
  _state->playing = false;
}

void Clip::gotoAndStop(Frame to) {
  stop();
  _state->frame = std::clamp(frame(to), 0.0f, _state->frames);
  _state->fresh = false;
  movePapers();
}

void Clip::loop(Frame last, Frame first) {
  const State::Round round{frame(last), frame(first)};
  std::erase_if(_state->rounds, [&](const State::Round& other) { return other.last == round.last; });
  _state->rounds.push_back(round);
}

void Clip::setTempo(std::shared_ptr<const Tempo> tempo) {
  _state->tempo = tempo;
  std::vector<Node*> open{this};
  while (!open.empty()) {
    Node* node = open.back();
    open.pop_back();
    for (const auto& child : node->children()) {
      if (auto* clip = dynamic_cast<Clip*>(child.get())) clip->_state->tempo = tempo;
      if (auto* figure = dynamic_cast<Figure*>(child.get())) figure->setTempo(tempo);
      open.push_back(child.get());
    }
  }
}

Connection Clip::onFrame(Frame asked, std::function<void()> callback) {
  const float number = frame(asked);
  if (number > _state->frames) Log("clip").error("{}: has no frame {}", _state->movie.name, number);
  auto& listeners = _state->listeners;
  auto found = std::ranges::find_if(listeners, [&](const auto& one) { return one.frame == number; });
  if (found == listeners.end()) found = listeners.insert(found, {number, std::make_unique<Signal<>>()});
  return found->signal->connect(std::move(callback));
}

Connection Clip::onEnd(std::function<void()> callback) { return _state->ended.connect(std::move(callback)); }
void Clip::atFrame(Frame frame, std::function<void()> callback) {
  _state->ownConnections.push_back(onFrame(std::move(frame), std::move(callback)));
}
void Clip::atEnd(std::function<void()> callback) { _state->ownConnections.push_back(onEnd(std::move(callback))); }

Node& Clip::slot(std::string_view path) {
  if (Node* found = find(path)) {
    // A child without a size only marks a place. It keeps that size, so that layouts don't stretch what is put there.
    if (found->size() == Size{}) found->setSizedByCode(true);
    return *found;
  }
  if (!_state->movie.missing) Log("clip").error("{}: has no child {}", _state->movie.name, path);
  Node* parent = this;
  for (std::size_t from = 0; from <= path.size();) {
    const std::size_t to = std::min(path.find('.', from), path.size());
    const std::string_view name = path.substr(from, to - from);
    Node* next = parent->find(name);
    if (!next) next = &parent->make<Node>().setName(name);
    parent = next;
    from = to + 1;
  }
  return *parent;
}

Clip& Clip::clip(std::string_view path) {
  Node& found = slot(path);
  if (auto* clip = dynamic_cast<Clip*>(&found)) return *clip;
  // In a clip without a file the child may hold a clip that an earlier call has made.
  for (const auto& child : found.children())
    if (auto* clip = dynamic_cast<Clip*>(child.get())) return *clip;
  if (!_state->movie.missing) Log("clip").error("{}: its child {} is no clip", _state->movie.name, path);
  return found.make<Clip>("empty");
}

std::unique_ptr<Node> Clip::clone() const {
  auto copy = std::make_unique<Clip>(_state->movie.name);
  copy->removeChildren();
  copyTo(*copy);
  copy->bindMoves();
  copy->_state->speed = _state->speed;
  copy->_state->rounds = _state->rounds;
  copy->_state->frame = _state->frame;
  copy->_state->playing = _state->playing;
  return copy;
}

/// Calls the listeners of a frame, then stops or loops if that is due there.
void Clip::reachFrame(float frame) {
  State& state = *_state;
  state.fresh = false;
  const int commandCount = state.commandCount;
  for (std::size_t i = 0; i < state.listeners.size(); ++i) {
    if (state.listeners[i].frame != frame) continue;
    Signal<>& signal = *state.listeners[i].signal;
    signal();
    break;
  }
  if (state.commandCount != commandCount || silenced()) return;
  if (frame >= state.frames) {
    state.ended();
    if (state.commandCount != commandCount || silenced()) return;
  }
  if (state.lastFrame > 0 && frame == floorFixed(state.lastFrame)) {
    state.playing = false;
    return;
  }
  for (const State::Round& round : state.rounds) {
    if (round.last != frame) continue;
    state.frame = round.first;
    state.fresh = true;
    return;
  }
}

void Clip::update(float seconds) {
  State& state = *_state;
  seconds *= state.speed * (state.tempo ? state.tempo->speed : 1);
  // The time begins anew each hour, when endless movements are where they began. It would lose precision over days.
  state.time = std::fmod(state.time + seconds, 3600.0f);
  if (!state.playing) {
    if (state.endless) movePapers();
    return;
  }
  float left = seconds * state.movie.rate;
  // Jumps take no time, so callbacks that send the clip to and fro could go on for ever.
  for (int jumps = 0; state.playing && jumps < 16 && !silenced();) {
    if (state.fresh) {
      ++jumps;
      reachFrame(state.frame);
      continue;
    }
    const float next = static_cast<float>(floorFixed(state.frame)) + 1, then = state.frame + left;
    if (floorFixed(then) < next) {
      state.frame = then;
      break;
    }
    left = std::max(0.0f, then - next);
    jumps = 0;
    state.frame = next > state.frames ? 1 : next;
    reachFrame(state.frame);
  }
  if (silenced()) return;
  movePapers();
}

}  // namespace qel
