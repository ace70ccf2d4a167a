# `make run` plays, `make test` checks, `make sanitize` checks how memory is used, too, and `make fuzz` searches for
# inputs that do harm. All install what the machine lacks.
.PHONY: run release test sanitize fuzz moved clean

run: release
	./build/release/qel $(ARGS)

release: moved
	@./tools/setup.sh
	cmake --preset release
	cmake --build --preset release --target qel qel-server

test: moved
	@./tools/setup.sh test
	cmake --preset release
	cmake --build --preset release
	ctest --preset release

sanitize: moved
	@./tools/setup.sh sanitize
	cmake --preset sanitize
	cmake --build --preset sanitize
	ctest --preset sanitize

fuzz: moved
	@./tools/setup.sh sanitize
	cmake --preset fuzz
	cmake --build --preset fuzz
	ctest --preset fuzz

# CMake builds nothing in a folder that was moved or copied, unless it may forget where that was.
moved:
	@for cache in $(wildcard build/*/CMakeCache.txt); do \
	  [ "$$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' $$cache)" -ef . ] || rm -f $$cache; done

clean:
	rm -rf build
