"""Selects the files of the unity build. CMake runs it with the build folder as argument.

Headers take most of the compile time, and a unit reads them once for all its files. A unit includes files of the same
or of neighbouring folders, all from one library. Some files are compiled separately:

- Files that declare the same name as another file of the unit or as a header that the unit includes, since a call could
  silently resolve to the wrong function. Helper functions therefore don't need unique names.
- Files with a using-directive, which could change name lookup in other files.
- Files in folders with uncommitted changes, so that further changes recompile a single file.
"""
import functools
import os
import re
import subprocess
import sys

# In bytes of source code. The compiler needs up to 1 GB of memory for such a unit.
LARGEST_UNIT = {"src": 80_000, "tests": 60_000}
LINKED_WITH_UI = ("src/ui/", "src/app/", "src/debug/", "src/validation/", "src/level/view/", "src/liveops/events/",
                  "src/services/ads/", "tests/")

# Files that need large libraries, for example for audio. Their units contain no other files, since a program needs the
# libraries of all files in a unit, and small programs would start more slowly.
NEEDS_LIBRARIES = re.compile("src/engine/(audio/|video/|StandardParts)"
                             "|src/framework/(network/(?!Address)|storage/Encrypted)")

# Matches a declaration at the start of a line, in the layout of clang-format.
DECLARATION = re.compile(r"(?:template <.*> )?(?:class|struct|enum class|enum) (\w+)\b(?!<)"
                         r"|using (?:\w+::)*(\w+)(?: =|;)"
                         r"|(?:\[\[\w+\]\] )?(?!using|TEST|INSTANTIATE|template .*>$)\w.*?\b(\w+)(?:\[.*\])?(?: =|\(|\{|;)")


@functools.cache
def read(path):
    with open(path, encoding="utf-8") as file:
        return file.read()


def declared(lines, path):
    """Maps each declared name to its file, or an alias to its whole line, since equal aliases don't conflict."""
    found = [(DECLARATION.match(line), line) for line in lines]
    return {match[match.lastindex]: line if line.startswith("using") else path for match, line in found if match}


def own_names(path):
    """The file-local names, without the logger, which `text_of` renames."""
    text = read(path)
    unnamed = re.findall(r"^namespace \{\n(.*\n\}\n|(?s:.*?)^\}  // namespace)", text, re.M)
    others = re.findall(r"^(?:using|static|(?:constexpr|class|struct) (?!.*::)).*", text, re.M)
    names = declared("\n".join(unnamed + others).splitlines(), path)
    names.pop("logger", None)
    return names


def opens_namespace(path):
    """True if the file has a using-directive, other than for literals."""
    return re.search(r"^using namespace (?!.*_literals;)", read(path), re.M)


def lacks_popups(path):
    """True if the file may need the definitions of popups, but its library is also linked without them."""
    opens_popups = re.search(r'^#include "presentation/popups/\w+Popups\.h"', read(path), re.M)
    return (opens_popups or re.search(r"\wServices\.cpp$", path)) and not path.startswith(LINKED_WITH_UI)


@functools.cache
def declared_by_header(path):
    return declared(read(path).splitlines(), path)


@functools.cache
def direct_headers(path):
    """The project's own headers that the file includes."""
    included = re.findall(r'^#include "(.+\.h)"', read(path), re.M)
    candidates = (folder + header for header in included for folder in ("src/", "tests/"))
    return [header for header in candidates if os.path.exists(header)]


def header_names(path):
    """The names declared by all headers that the file includes, also indirectly."""
    names, headers = {}, [path]
    for file in headers:
        headers += (header for header in direct_headers(file) if header not in headers)
    for header in headers[1:]:
        names.update(declared_by_header(header))
    return names


def agree(names, others):
    return all(others.get(name, meaning) == meaning for name, meaning in names.items())


def text_of(unit):
    """The unit's source: includes all its files, and renames their loggers."""
    # GCC takes included files for headers, and warns about their classes that use unnamed namespaces.
    lines = ['#pragma GCC diagnostic ignored "-Wsubobject-linkage"\n']
    for i, path in enumerate(unit):
        include = '#include "%s"\n' % path.split("/", 1)[1]
        has_logger = "Logger logger(" in read(path)
        lines.append(f"#define logger logger{i}\n{include}#undef logger\n" if has_logger else include)
    return "".join(lines)


def find_units(folder, largest):
    """Divides the files below the folder into units of at most `largest` bytes. Skips nested libraries."""
    direct, inner = [], []
    for entry in sorted(os.scandir(folder), key=lambda entry: entry.name):
        if entry.name.endswith(".cpp") and entry.name != "Main.cpp":
            direct.append([entry.path])
        elif entry.is_dir() and not os.path.exists(entry.path + "/CMakeLists.txt"):
            inner += find_units(entry.path, largest)
    units = []
    for files in direct + inner:
        for unit in units[-2:]:
            alike = bool(NEEDS_LIBRARIES.match(unit[0])) == bool(NEEDS_LIBRARIES.match(files[0]))
            if alike and sum(map(os.path.getsize, unit + files)) <= largest:
                unit += files
                break
        else:
            units.append(files)
    return units


def edited_folders(record):
    """Folders with uncommitted changes now or at an earlier call."""
    folders = set(read(record).split()) if os.path.exists(record) else set()
    for command in ["diff", "--relative", "--name-only", "HEAD"], ["ls-files", "--others", "--exclude-standard"]:
        try:
            changed = subprocess.run(["git", *command, "--", "*.cpp", "*.h"], capture_output=True, text=True).stdout
        except FileNotFoundError:
            break
        folders.update(os.path.dirname(path) for path in changed.splitlines())
    write(record, "\n".join(sorted(folders)))
    return folders


def write(path, text):
    """Writes only if the text differs, so that unchanged units aren't recompiled."""
    if not os.path.exists(path) or read(path) != text:
        with open(path, "w", encoding="utf-8") as file:
            file.write(text)


def select(files):
    """Returns the files that can form a unit, and those that declare conflicting names."""
    unit, names, included, conflicting = [], {}, {}, []
    for path in files:
        own, headers = own_names(path), included | header_names(path)
        if agree(own, names | headers) and agree(names, headers):
            unit.append(path)
            names |= own
            included = headers
        else:
            conflicting.append(path)
    return unit, conflicting


def main(build):
    build = os.path.abspath(build)
    os.chdir(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
    os.makedirs(build + "/unity", exist_ok=True)
    edited = edited_folders(build + "/unity/edited")
    lines, folders = [], set()
    for top, largest in LARGEST_UNIT.items():
        for library in [place for place, _, files in os.walk(top) if "CMakeLists.txt" in files]:
            left = []
            for files in find_units(library, largest):
                if edited.intersection(map(os.path.dirname, files)):
                    continue
                candidates = [path for path in files if not opens_namespace(path) and not lacks_popups(path)]
                # A conflicting file may fit into the next unit of the library.
                unit, left = select(candidates + left)
                if len(unit) > 1:
                    name = "%s/unity/%s" % (build, unit[0].replace("/", "-"))
                    write(name, text_of(unit))
                    lines += [f'set_property(GLOBAL PROPERTY "unit of {path}" "{name}")\n' for path in unit]
                    folders.update(map(os.path.dirname, unit))
    # Reruns CMake after the first change in a folder, so that its files are then compiled separately.
    watched = [f'"{entry.path}"\n' for folder in sorted(folders) for entry in os.scandir(folder) if entry.is_file()]
    lines += ["set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS\n", *sorted(watched), ")\n"]
    write(build + "/unity/units.cmake", "".join(lines))


if __name__ == "__main__":
    main(sys.argv[1])
