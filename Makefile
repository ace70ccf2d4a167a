# Two commands: `make run` plays, `make test` checks. Both install what the machine lacks.
.PHONY: run test release setup clean

run: release
	./build/release/qel $(ARGS)

release: setup
	cmake --preset release
	cmake --build --preset release --target qel qel-server

test: setup
	cmake --preset test
	cmake --build --preset test
	ctest --preset test

setup:
	@./tools/setup.sh

clean:
	rm -rf build
