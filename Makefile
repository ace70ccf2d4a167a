# Two commands: `make run` plays, `make test` checks. Both install what the machine lacks.
.PHONY: run test release clean

run: release
	./build/release/qel $(ARGS)

release:
	@./tools/setup.sh
	cmake --preset release
	cmake --build --preset release --target qel qel-server

test:
	@./tools/setup.sh test
	cmake --preset test
	cmake --build --preset test
	ctest --preset test

clean:
	rm -rf build
