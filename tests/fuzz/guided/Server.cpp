// What one player sends to a server on which another one plays, too. An input is a list of steps:
//
//   {"ask": 10101, "with": {}}  a request
//   {"tell": 4013, "with": {}}  a message without an answer
//   {"wait": 60}                seconds that pass
//   "R"                         a message as it stands
#include "common/Edition.h"
#include "common/File.h"
#include "fuzz/GrownServer.h"
#include "fuzz/guided/Guided.h"
#include "protocol/Frame.h"

namespace qel {
namespace {

/// A player's line. Its player must be able to read whatever the server sends.
struct Line {
  struct End : Channel {
    explicit End(Line& line) : line(line) { line.isOpen = true; }
    ~End() override { line.isOpen = false; }
    bool open() const override { return line.isOpen; }
    void send(std::string_view message) override {
      const auto envelope = decodeEnvelope(message);
      const JsonResult read = parseJson(envelope ? envelope->content : "");
      require(bool(read), "the server's messages can be read");
      require(read.value["resCode"].integer() != GS_SERVER_ERROR, "the server has an answer");
    }
    Signal<>& opened() override { return line.opened; }
    Signal<std::string_view>& received() override { return line.received; }
    Signal<>& lost() override { return line.lost; }
    Line& line;
  };
  void say(Envelope::Kind kind, int opcode, const std::string& content) {
    received(
        encodeEnvelope({kind, kind == Envelope::kRequest ? ++number : 0, static_cast<std::uint32_t>(opcode), content}));
  }
  void ask(int opcode, const Value& with) { say(Envelope::kRequest, opcode, encodeRequest({role, "dev", with})); }

  std::string role;
  bool isOpen = false;
  std::uint32_t number = 0;
  Signal<> opened, lost;
  Signal<std::string_view> received;
};

class Evening : public GrownServer {
 public:
  ~Evening() override { server.reset(); }
  void TestBody() override {}

  void play(const Value& step) {
    for (Line* line : {&_ann, &_bob})
      if (!line->isOpen) enter(*line);
    if (step.isText()) {
      _ann.received(step.view());
    } else if (step.has("wait")) {
      clock.advance(std::clamp(step["wait"].number(), 0.0, 1e6));
    } else if (step.has("tell")) {
      _ann.say(Envelope::kTold, step["tell"].asInt(), writeJson(step["with"]));
    } else {
      _ann.ask(step["ask"].asInt(), step["with"]);
    }
    server->poll();
  }

  /// Whether the server could start again with what it has stored.
  void requireReadable() {
    const auto& game = std::as_const(server->game());
    for (const char* who : {kAnn, kBob}) require(bool(parseJson(writeJson(player(who).tree()))), "players can be read");
    for (const std::string& key : game.secretKeys("")) require(bool(parseJson(writeJson(game.secret(key)))), key);
  }

 private:
  void enter(Line& line) {
    server->accept(std::make_unique<Line::End>(line));
    line.number = 0;
    line.say(Envelope::kHello, 0,
             writeJson(Value::map({{"role", line.role}, {"session", "s"}, {"edition", kEdition}})));
    line.ask(kRequestPlayerInfo, Value::map());
  }

  Line _ann{kAnn}, _bob{kBob};
};

}  // namespace

std::vector<std::string> seeds() {
  std::vector<std::string> all = {R"([{"wait": 100000}, "R"])"};
  for (const HonestRequests* feature : HonestRequests::all())
    for (const HonestRequest& request : feature->requests)
      all.push_back(writeJson(Value::list({Value::map({{"ask", request.opcode}, {"with", json(request.params)}})})));
  return all;
}

/// The evening goes on from input to input. All of it since its beginning is an input, too, and lies in "evening.json".
void tryOut(std::string_view input) {
  constexpr std::size_t kSteps = 1000;
  static std::unique_ptr<Evening> evening;
  static Value played;
  const JsonResult read = parseJson(input, kMessageLimits);
  if (!evening || played.size() > kSteps) evening = std::make_unique<Evening>(), played = Value::list();
  for (const Value& step : read.value.items()) played.push(step);
  writeFile("evening.json", writeJson(played));
  for (const Value& step : read.value.items()) evening->play(step);
  if (played.size() % 20 == 0) evening->requireReadable();
}

}  // namespace qel
