"""Fails if a local function has the same name as one of another file in its library, or as one declared in a header.

The unity build compiles several files of a library as one, so a call could silently resolve to the wrong function. Other
names need no check: if they conflict, the compiler reports it.
"""
import os
import re
import sys

# Matches at the start of a line, in the layout of clang-format.
FUNCTION = re.compile(r"^(?=[\w\[])(?:std::function<.*?>|[^=(\n]*[\w>&*\]]) (\w+)\(", re.M)
LOCAL = re.compile(r"^namespace \{\n(.*\n)\}\n|^namespace \{\n((?s:.*?))^\}  // namespace\n|^(static .*\n)", re.M)
# The unity build renames the loggers. Functions with the other names are overloaded for the file's own types.
OVERLOADED = {"logger", "VisitField"}


def main():
    os.chdir(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
    files = [f"{folder}/{name}" for top in ("src", "tests") for folder, _, names in os.walk(top) for name in names]
    libraries = {os.path.dirname(path) for path in files if path.endswith("CMakeLists.txt")}
    users, conflicts = {}, []
    for path in sorted(files, key=lambda path: (path.endswith(".cpp"), path)):
        if not path.endswith((".h", ".cpp")):
            continue
        with open(path, encoding="utf-8") as file:
            text = file.read()
        library = None
        if path.endswith(".cpp"):
            text = "".join(map("".join, LOCAL.findall(text)))
            library = os.path.dirname(path)
            while library not in libraries:
                library = os.path.dirname(library)
        for name in set(FUNCTION.findall(text)) - OVERLOADED:
            other = users.get((None, name)) or users.get((library, name))
            if other and library:
                conflicts.append(f"{path} and {other} both have a function {name}. Rename the local one.")
            users[library, name] = path
    return "\n".join(conflicts) or None


if __name__ == "__main__":
    sys.exit(main())
