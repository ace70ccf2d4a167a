# `make run` plays, `make test` checks, `make sanitize` checks how memory is used, too. All install what the machine lacks.
.PHONY: run release test sanitize clean
# CMake builds nothing in a folder that was moved or copied, unless it may forget where that was.
$(shell for c in $(wildcard build/*/CMakeCache.txt); do [ "$$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' $$c)" -ef . ] || rm -f $$c; done)

run: release
	./build/release/qel $(ARGS)

release:
	@./tools/setup.sh
	cmake --preset release
	cmake --build --preset release --target qel qel-server

test:
	@./tools/setup.sh test
	cmake --preset release
	cmake --build --preset release
	ctest --preset release

sanitize:
	@./tools/setup.sh sanitize
	cmake --preset sanitize
	cmake --build --preset sanitize
	ctest --preset sanitize

clean:
	rm -rf build
