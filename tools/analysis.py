"""Runs clang-tidy on the source files; called by tools/check.

Headers take nearly all the time, so files are checked in groups, each as one file that includes them all. If a group
doesn't compile, its halves are checked. Files that may lack an include are checked alone, since another file of the
group could include the missing header.
"""
import concurrent.futures
import functools
import itertools
import json
import os
import re
import shlex
import subprocess
import sys

BUILD = "build/analysis"
GROUP_SIZE = 50
# Skipped, because clang 14 can't compile a std::optional of a nested class inside the enclosing class, nor the coroutines
# of Boost 1.74.
UNREADABLE = {"src/presentation/skeletons/SpineInformation.cpp", "src/server/HttpServer.cpp"}


@functools.cache
def read(path):
    """Returns the names of types and functions in the file, the names that it declares, and the included headers."""
    with open(path, encoding="utf-8") as file:
        text = file.read()
    folders = ["src", "tests", os.path.dirname(path)]
    included = [f"{folder}/{name}" for name in re.findall(r'^#include "(.+)"', text, re.M) for folder in folders]
    code = re.sub(r'//.*|^#include.*|"(?:[^"\\\n]|\\.)*"', "", text, flags=re.M)
    names = re.findall(r"(?<!testing::)\b[A-Z]\w*[a-z]\w*", code)
    # A declared name follows a type or keyword.
    declared = re.findall(r"(?<!return)(?<!new)(?<=[\w>&*\]]) ([A-Z]\w*)\b(?! [*&]?\w)", code)
    return set(names), declared, list(filter(os.path.exists, included))


def may_lack_include(path, headers):
    """True if the file uses a name that it doesn't declare, and that occurs only in headers that it doesn't include."""
    included = [path]
    for file in included:
        included += (header for header in read(file)[2] if header not in included)
    names, declared, _ = read(path)
    unknown = names.difference(declared, *(read(header)[0] for header in included[1:]))
    return any(not unknown.isdisjoint(read(header)[0]) for header in headers)


def make_groups(commands):
    """Divides the files into groups. Joins small libraries, whose local names rarely conflict."""
    headers = [f"{folder}/{name}" for top in ("src", "tests") for folder, _, names in os.walk(top) for name in names
               if name.endswith(".h")]
    groups, alone = [[]], []
    for _, library in itertools.groupby(commands, key=lambda command: command["command"].split(".dir/")[0]):
        files = [os.path.relpath(command["file"]) for command in library]
        files = [path for path in files if not path.startswith("build/") and path not in UNREADABLE]
        alone += ([path] for path in files if may_lack_include(path, headers))
        files = [path for path in files if [path] not in alone]
        if len(groups[-1]) + len(files) <= GROUP_SIZE:
            groups[-1] += files
        else:
            groups += [files[i:i + GROUP_SIZE] for i in range(0, len(files), GROUP_SIZE)]
    return groups + alone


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
    flags = flags_of_all(commands)
    os.makedirs(f"{BUILD}/groups", exist_ok=True)
    failed = False
    with concurrent.futures.ThreadPoolExecutor(int(os.environ.get("JOBS", os.cpu_count()))) as pool:
        running = {pool.submit(run, group, flags): group for group in make_groups(commands)}
        while running:
            done = concurrent.futures.wait(running, return_when=concurrent.futures.FIRST_COMPLETED).done
            for future in done:
                group, result = running.pop(future), future.result()
                if result.returncode == 0:
                    continue
                if len(group) > 1 and "[clang-diagnostic-error]" in result.stdout:
                    middle = len(group) // 2
                    running.update({pool.submit(run, half, flags): half for half in (group[:middle], group[middle:])})
                    continue
                print(result.stdout or result.stderr, flush=True)
                failed = True
    return failed


if __name__ == "__main__":
    sys.exit(main())
