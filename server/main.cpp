#include <sys/resource.h>

#include <atomic>
#include <charconv>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <iostream>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "common/File.h"
#include "engine/net/SocketServer.h"
#include "server/core/LocalServer.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

constexpr std::string_view kUsage = R"(qel-server: the game server

  --port PORT        HTTP and WebSocket, both on this port (7010)
  --listen ADDRESS   where to listen (127.0.0.1); 0.0.0.0 lets other machines in
  --host NAME        how clients reach this machine, when that differs
  --data FILE        what players own (qel-server.db)
  --data-folder PATH the tables and texts of the game, when they are not in "data" beside this program
  --zone +HH:MM      the time zone of a world that is made now (+08:00): its days begin at 05:00 there. One that exists
                     keeps its own
  --name NAME        in the list of servers
  --announce TEXT    what players read before they enter
  --files FOLDER     offered under /files
  --version N        of the data files; clients fetch theirs from the folder "assets" in FOLDER
  --closed TEXT      lets nobody in, and says why
  --backup COPY      writes a sound copy of FILE, also while a server works with it, and ends
  --connections N    for one address at a time (64); 0 for any number
  --newcomers N      new accounts that one address can make in a day (50); 0 for any number
  --share N          milliseconds of each second for which one account may keep the server busy (50); 0 for any time
  --limit-local      limits of addresses hold for this machine, too. A proxy on it says in X-Forwarded-For for whom it
                     speaks, and that one is limited in any case
  --open             development: roles without a login
  --debug            development: clients that were started with --debug may change what players own

Clients start with: qel --server http://HOST:PORT
)";

std::atomic<bool> g_stop = false;

struct Options {
  ServerSettings server;
  SocketServer::Limits limits;
  std::string backup;
  std::string listen = "127.0.0.1";
  std::string host;
  std::string zone;
  int port = 7010;
  bool help = false;
};

/// Minutes east of UTC. Nothing for what is no time zone.
std::optional<int> zoneMinutes(std::string_view text) {
  const auto digit = [text](std::size_t at) { return text[at] >= '0' && text[at] <= '9' ? text[at] - '0' : 99; };
  if (text.size() != 6 || (text[0] != '+' && text[0] != '-') || text[3] != ':') return std::nullopt;
  const int hours = digit(1) * 10 + digit(2), minutes = digit(4) * 10 + digit(5);
  if (hours > 14 || minutes > 59) return std::nullopt;
  return (text[0] == '-' ? -1 : 1) * (hours * 60 + minutes);
}

Options readOptions(int count, char** arguments) {
  Options options;
  options.server.dataFile = "qel-server.db";
  options.server.share = 50;
  // A class at school is behind one address.
  options.server.newcomers = 50;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = arguments[i];
    const auto value = [&]() -> std::string {
      if (i + 1 >= count) throw std::runtime_error(std::string(name) + " needs a value");
      return arguments[++i];
    };
    const auto number = [&](int most) {
      const std::string text = value();
      int found = 0;
      const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), found);
      if (error != std::errc() || end != text.data() + text.size() || found < 0 || found > most)
        throw std::runtime_error(std::string(name) + " can't be " + text);
      return found;
    };
    if (name == "--help" || name == "-h") {
      options.help = true;
    } else if (name == "--port") {
      options.port = number(65535);
    } else if (name == "--listen") {
      options.listen = value();
    } else if (name == "--host") {
      options.host = value();
    } else if (name == "--data") {
      options.server.dataFile = value();
    } else if (name == "--data-folder") {
      setDataFolder(value());
    } else if (name == "--zone") {
      options.zone = value();
      const std::optional<int> minutes = zoneMinutes(options.zone);
      if (!minutes) throw std::runtime_error("--zone can't be " + options.zone + "; it looks like +01:00");
      options.server.zoneMinutes = *minutes;
    } else if (name == "--name") {
      options.server.name = value();
    } else if (name == "--announce") {
      options.server.announcement = value();
    } else if (name == "--files") {
      options.server.files = value();
      if (!std::filesystem::is_directory(options.server.files))
        throw std::runtime_error("--files: there is no folder " + options.server.files);
    } else if (name == "--version") {
      options.server.assetVersion = number(1'000'000'000);
    } else if (name == "--closed") {
      options.server.closed = value();
    } else if (name == "--backup") {
      options.backup = value();
    } else if (name == "--connections") {
      options.limits.connections = number(1'000'000);
    } else if (name == "--newcomers") {
      options.server.newcomers = number(1'000'000);
    } else if (name == "--share") {
      options.server.share = number(1000);
    } else if (name == "--limit-local") {
      options.limits.localToo = true;
    } else if (name == "--open") {
      options.server.openRoles = true;
    } else if (name == "--debug") {
      options.server.features = [](Server& server) {
        registerFeatures(server);
        server.get<DebugOperations>().allow();
      };
    } else {
      throw std::runtime_error("Unknown option " + std::string(name) + "; --help lists them");
    }
  }
  if (options.host.empty()) options.host = options.listen == "0.0.0.0" ? "127.0.0.1" : options.listen;
  return options;
}

/// Connections take descriptors, and the usual thousand are soon gone.
void allowManyFiles() {
  rlimit files{};
  if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

int serve(Options options) {
  options.server.host = options.host;
  options.server.port = options.port;
  options.server.address = "http://" + options.host + ":" + std::to_string(options.port);

  requireData();
  SystemClock clock;
  allowManyFiles();
  ConfigReader config;
  // Whatever happens later, no request meets half the rules.
  for (const std::string& table : config.tables())
    if (!config.getDataTable(table).isMap()) throw std::runtime_error("The table " + table + " can't be read");
  const Strings strings;
  LocalServer server(clock, config, strings, options.server);
  if (const std::string kept = server.game().zone(); !options.zone.empty() && kept != options.zone)
    std::cerr << "qel-server: this world was made at " << kept << " and stays there" << std::endl;
  // Before anybody reads that it listens: whoever tells it to end then finds it ready for that, too.
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { g_stop = true; });
  SocketServer door(server, options.listen, options.port, options.limits);
  std::cout << "Listening on " << options.listen << ":" << door.port() << std::endl;

  while (!g_stop) {
    // First: a day that has turned is there before any request of it.
    server.poll();
    door.serve(std::chrono::milliseconds(5));
  }
  return 0;
}

}  // namespace
}  // namespace qel

int main(int count, char** arguments) {
  try {
    const qel::Options options = qel::readOptions(count, arguments);
    if (options.help) {
      std::cout << qel::kUsage;
    } else if (!options.backup.empty()) {
      qel::Database::backUp(options.server.dataFile, options.backup);
      std::cout << "Saved " << options.server.dataFile << " as " << options.backup << std::endl;
    } else {
      return qel::serve(options);
    }
    return 0;
  } catch (const std::exception& error) {
    std::cerr << "qel-server: " << error.what() << std::endl;
    return 1;
  }
}
