/*
 * Turns the command line into settings and then prints the help, copies the data file, or runs the
 * game server until SIGINT or SIGTERM arrives. readOptions sets defaults first and lets the option
 * table overwrite them. serve then settles the address that clients are told, builds clock,
 * tables, game server and socket server in that order, and gives the last two their turns in one
 * loop. Bad input is reported by throwing, and main turns each std::exception into a line on
 * stderr and exit status 1.
 */
#include <arpa/inet.h>
#include <sys/resource.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <iostream>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "common/CommandLine.h"
#include "common/File.h"
#include "engine/net/SocketServer.h"
#include "engine/net/Url.h"
#include "legs/TimeUtil.h"
#include "server/core/LocalServer.h"
#include "server/features/debug/DebugOperations.h"

namespace qel {
namespace {

// The only link between the signal handler, which sets it, and the loop in serve, which reads it.
std::atomic<bool> g_stop = false;

struct Options {
  ServerSettings server;
  SocketServer::Limits limits;
  std::string backup;
  std::string listen = "127.0.0.1";
  // Empty means that --host was not given; serve then fills in an address that fits `listen`.
  std::string host;
  // The text as it was typed, beside the minutes in `server`, because serve compares it with the
  // text of the world's own zone. Empty means that --zone was not given.
  std::string zone;
  int port = 7010;
  bool help = false;
};

/// Minutes east of UTC. Nothing for what is no time zone.
std::optional<int> zoneMinutes(std::string_view text) {
  // A character that is no digit counts as 99, which drives the sums below past their limits. So
  // the range check catches letters, too: "+0x:00" gives 0 * 10 + 99 = 99 hours.
  const auto digit = [text](std::size_t at) { return text[at] >= '0' && text[at] <= '9' ? text[at] - '0' : 99; };
  // The length comes first, because the indexes here and in `digit` rely on six characters.
  if (text.size() != 6 || (text[0] != '+' && text[0] != '-') || text[3] != ':') return std::nullopt;
  const int hours = digit(1) * 10 + digit(2), minutes = digit(4) * 10 + digit(5);
  if (hours > 14 || minutes > 59) return std::nullopt;
  // The sign holds for hours and minutes together: "-03:30" is -(3 * 60 + 30) = -210.
  return (text[0] == '-' ? -1 : 1) * (hours * 60 + minutes);
}

// A null in second place marks a switch, whose function ignores the value that it is handed.
constexpr CommandOption<Options> kOptions[] = {
    {"--help", nullptr, "shows this", [](Options& o, const std::string&) { o.help = true; }},
    {"--port", "PORT", "HTTP and WebSocket, both on this port (7010)",
     [](Options& o, const std::string& value) { o.port = numberOf("--port", value, 0, 65535); }},
    {"--listen", "ADDRESS", "where to listen (127.0.0.1); 0.0.0.0 lets other machines in, and --host leads them here",
     [](Options& o, const std::string& value) { o.listen = value; }},
    {"--host", "NAME",
     "how clients reach this machine, when that differs; a whole address, such as https://play.example, is\n"
     "that of a proxy",
     [](Options& o, const std::string& value) { o.host = value; }},
    {"--data", "FILE", "what players own (qel-server.db)",
     [](Options& o, const std::string& value) { o.server.dataFile = value; }},
    {"--data-folder", "PATH", "the tables and texts of the game, when they are not in \"data\" beside this program",
     [](Options&, const std::string& value) { setDataFolder(value); }},
    {"--zone", "+HH:MM",
     "the time zone of a world that is made now (this machine's): its days begin at 05:00 there. One that\n"
     "exists keeps its own",
     [](Options& o, const std::string& value) {
       // Both forms are kept: the minutes for a world that is made now, the text for the
       // comparison in serve.
       const std::optional<int> minutes = zoneMinutes(value);
       if (!minutes) throw std::invalid_argument("--zone can't be " + value + "; it looks like +01:00");
       o.zone = value;
       o.server.zoneMinutes = *minutes;
     }},
    {"--name", "NAME", "in the list of servers", [](Options& o, const std::string& value) { o.server.name = value; }},
    {"--announce", "TEXT", "what players read before they enter",
     [](Options& o, const std::string& value) { o.server.announcement = value; }},
    {"--files", "FOLDER", "offered under /files",
     [](Options& o, const std::string& value) {
       // Tested while the options are read, so a mistyped folder ends the start at once.
       // is_directory may throw by itself, for instance when access is denied, and main reports
       // that in the same way.
       if (!std::filesystem::is_directory(value)) throw std::invalid_argument("--files: there is no folder " + value);
       o.server.files = value;
     }},
    {"--version", "N", "of the data files; clients fetch theirs from the folder \"assets\" in FOLDER",
     [](Options& o, const std::string& value) {
       o.server.assetVersion = numberOf("--version", value, 0, 1'000'000'000);
     }},
    {"--closed", "TEXT", "lets nobody in, and says why",
     [](Options& o, const std::string& value) { o.server.closed = value; }},
    {"--backup", "COPY", "writes a sound copy of FILE, even while a server works with it, and ends",
     [](Options& o, const std::string& value) { o.backup = value; }},
    {"--connections", "N", "for one address at a time (64); 0 for any number",
     [](Options& o, const std::string& value) {
       o.limits.connections = numberOf("--connections", value, 0, 1'000'000);
     }},
    {"--newcomers", "N", "new accounts that one address can make in a day (50); 0 for any number",
     [](Options& o, const std::string& value) {
       o.server.newAccountsPerDay = numberOf("--newcomers", value, 0, 1'000'000);
     }},
    {"--share", "N", "milliseconds of each second for which one account may keep the server busy (50); 0 for any time",
     [](Options& o, const std::string& value) { o.server.share = numberOf("--share", value, 0, 1000); }},
    {"--limit-local", nullptr,
     "limits of addresses hold for this machine, too. A proxy on it says in X-Forwarded-For for whom it\n"
     "speaks, and that one is limited in any case",
     [](Options& o, const std::string&) { o.limits.localToo = true; }},
    {"--open", nullptr, "development: roles without a login",
     [](Options& o, const std::string&) { o.server.openRoles = true; }},
    {"--debug", nullptr, "development: clients that were started with --debug may change what players own",
     [](Options& o, const std::string&) {
       // Kept in the settings and not run here, since there is no Server yet. The features are
       // registered before one of them is asked for.
       o.server.features = [](Server& server) {
         registerFeatures(server);
         server.get<DebugOperations>().allow();
       };
     }},
};

Options readOptions(const std::vector<std::string>& line) {
  Options options;
  options.server.dataFile = "qel-server.db";
  options.server.share = 50;
  // A class at school is behind one address.
  options.server.newAccountsPerDay = 50;
  // The division brings the difference to minutes. `zone` stays empty, so that serve speaks of a
  // different zone only to someone who asked for one.
  options.server.zoneMinutes = TimeUtil::calcLocalUTCDiff() / 60;
  readCommandLine<Options>(line, kOptions, options);
  return options;
}

/// "2001:db8::1" as "[2001:db8::1]": its colons would run into a port's.
std::string withBrackets(const std::string& host) {
  in6_addr number;
  // inet_pton returns 1 only for a plain IPv6 number. Names, IPv4 numbers and hosts that have
  // their brackets already come back unchanged.
  return inet_pton(AF_INET6, host.c_str(), &number) == 1 ? "[" + host + "]" : host;
}

/// Every answer leads clients to `host`: to our own port there, or to the proxy that it names.
void sendClientsTo(const std::string& host, int port, ServerSettings& server) {
  const bool isWhole = host.find("://") != std::string::npos;
  server.address = isWhole ? host : "http://" + withBrackets(host) + ":" + std::to_string(port);
  const std::optional<Url> url = parseUrl(server.address);
  // Judging the parsed address also catches a bare host with a path: "play.example/x" gets the
  // port behind its path, so the target is not "/". The last two hosts are refused because they
  // are places to listen, not to connect to.
  if (!url || url->target != "/" || url->host == "0.0.0.0" || url->host == "[::]")
    throw std::invalid_argument("--host can't be " + host + "; it looks like play.example or https://play.example");
  if (server.address.ends_with('/')) server.address.pop_back();
  server.host = (url->secure ? "wss://" : "") + url->host;
  server.port = url->port;
}

/// Raises the limit of open files, because each connection takes one, and by default a process may have only 1024.
void allowManyFiles() {
  rlimit files{};
  // A process may lift its soft limit up to the hard one without special rights. If either call
  // fails, the server goes on with the limit it has.
  if (getrlimit(RLIMIT_NOFILE, &files) != 0) return;
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

int serve(Options options) {
  if (options.host.empty()) {
    const bool isEverywhere = options.listen == "0.0.0.0" || options.listen == "::";
    options.host = isEverywhere ? "127.0.0.1" : options.listen;
    if (isEverywhere)
      std::cerr << "qel-server: without --host clients are sent to 127.0.0.1, so nobody else's machine can play"
                << std::endl;
  }
  // Has to come before LocalServer is built, because that is given the settings with address, host
  // and port filled in here.
  sendClientsTo(options.host, options.port, options.server);

  requireData();
  // Clock, tables and texts stand before the server that is built from them, so they are also
  // destroyed after it.
  SystemClock clock;
  allowManyFiles();
  ConfigReader config;
  config.requireTables();
  const Strings strings;
  LocalServer server(clock, config, strings, options.server);
  // The world's zone wins over the option; a difference is only reported and doesn't end the
  // start.
  if (const std::string kept = server.game().zone(); !options.zone.empty() && kept != options.zone)
    std::cerr << "qel-server: this world was made at " << kept << " and stays there" << std::endl;
  // This comes before the line that says that the server listens, because scripts may end it as soon as they read that.
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { g_stop = true; });
  SocketServer socketServer(server, options.listen, options.port, options.limits);
  // Shows address and zone, so that a wrong --host or --zone is noticed before anybody plays.
  std::cout << "Listening on " << withBrackets(options.listen) << ":" << socketServer.port() << " in a world at "
            << server.game().zone() << ", for clients that start with: qel --server " << options.server.address
            << std::endl;

  // The flag is read once a round, so a signal lets the current round finish. Leaving the loop
  // destroys the socket server first and then the game server that was handed to it.
  while (!g_stop) {
    // The game comes first, so that a new day has begun before any request of that day.
    server.poll();
    socketServer.serve(std::chrono::milliseconds(5));
  }
  return 0;
}

}  // namespace
}  // namespace qel

int main(int count, char** arguments) {
  try {
    // The first argument is the program's own name and is left out.
    const qel::Options options = qel::readOptions({arguments + 1, arguments + count});
    // When several are given, help goes before a backup, and a backup before serving.
    if (options.help) {
      std::cout << "qel-server: the game server\n\n"
                << qel::helpFor<qel::Options>(qel::kOptions) << "\nClients start with: qel --server http://HOST:PORT\n";
    } else if (!options.backup.empty()) {
      // Needs only the two paths: no tables are read and no port is opened.
      qel::Database::backUp(options.server.dataFile, options.backup);
      std::cout << "Saved " << options.server.dataFile << " as " << options.backup << std::endl;
    } else {
      return qel::serve(options);
    }
    return 0;
  } catch (const std::exception& error) {
    // Errors from reading options, from the start and from the running loop all end here, and the
    // status tells scripts that it failed.
    std::cerr << "qel-server: " << error.what() << std::endl;
    return 1;
  }
}
