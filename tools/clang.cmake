# For builds with clang, as setup.sh installs it: the system's own, but 16 on Debian 12, whose own is too old.
find_program(CMAKE_CXX_COMPILER NAMES clang++-16 clang++ REQUIRED)
