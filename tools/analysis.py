"""Runs clang-tidy on the source files; called by tools/check.

Headers take nearly all the time, so files are checked in groups, each as one file that includes them all. If a group
doesn't compile, its files are checked one by one.
"""
import concurrent.futures
import itertools
import json
import os
import shlex
import subprocess
import sys

sys.dont_write_bytecode = True
from unity import select

BUILD = "build/analysis"
GROUP_SIZE = 50
# Skipped, because clang 14 can't compile a std::optional of a nested class inside the enclosing class.
UNREADABLE = {"src/presentation/skeletons/SpineInformation.cpp"}


def make_groups(paths):
    """Divides the sorted files into groups of the same top folder without conflicting names."""
    groups = []
    for _, files in itertools.groupby(paths, key=lambda path: path.split("/")[0]):
        left = list(files)
        while left:
            group, conflicting = select(left[:GROUP_SIZE])
            left = conflicting + left[GROUP_SIZE:]
            # If no file fits, all conflict with their own headers.
            groups.append(group or [left.pop(0)])
    return groups


def flags_of_all(commands):
    """Returns the include folders, definitions and language standard of all files, without duplicates."""
    flags = {}
    for command in commands:
        words = shlex.split(command["command"])
        for word, following in zip(words, words[1:]):
            if word == "-isystem":
                flags[word, following] = None
            elif word.startswith(("-I", "-D", "-std=")):
                flags[word,] = None
    return [word for flag in flags for word in flag]


def run(files, flags):
    if len(files) == 1:
        return subprocess.run(["clang-tidy", "--quiet", "-p", BUILD, *files], capture_output=True, text=True)
    name = f"{BUILD}/groups/{files[0].replace('/', '-')}"
    with open(name, "w", encoding="utf-8") as group:
        for i, file in enumerate(files):
            # Renamed, because many files define their own logger or main.
            group.write(f"#define logger logger{i}\n#define main main{i}\n"
                        f'#include "{os.path.abspath(file)}"\n#undef logger\n#undef main\n')
    return subprocess.run(["clang-tidy", "--quiet", name, "--", *flags], capture_output=True, text=True)


def main():
    with open(f"{BUILD}/compile_commands.json", encoding="utf-8") as file:
        commands = json.load(file)
    paths = sorted({os.path.relpath(command["file"]) for command in commands})
    paths = [path for path in paths if not path.startswith("build/") and path not in UNREADABLE]
    flags = flags_of_all(commands)
    os.makedirs(f"{BUILD}/groups", exist_ok=True)
    failed = False
    with concurrent.futures.ThreadPoolExecutor(int(os.environ.get("JOBS", os.cpu_count()))) as pool:
        running = {pool.submit(run, group, flags): group for group in make_groups(paths)}
        while running:
            done = concurrent.futures.wait(running, return_when=concurrent.futures.FIRST_COMPLETED).done
            for future in done:
                group, result = running.pop(future), future.result()
                if result.returncode == 0:
                    continue
                if len(group) > 1 and "[clang-diagnostic-error]" in result.stdout:
                    running.update({pool.submit(run, [file], flags): [file] for file in group})
                    continue
                print(result.stdout or result.stderr, flush=True)
                failed = True
    return failed


if __name__ == "__main__":
    sys.exit(main())
