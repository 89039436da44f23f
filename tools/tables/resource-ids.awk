# The ids of the game's pictures, sprite sets and sounds, made by every build that needs it from the list of archives and
# content/resources.txt: the constant, its accessor in the table, the id. game/R.h makes the tables from these lines.

# O2_CAPSULE gives O2Capsule, and so does O2CAPSULE.
function capitalised(name,    i, letter, result) {
    name = tolower(name)
    for (i = 1; i <= length(name); i++) {
        letter = substr(name, i, 1)
        if (letter == "_") continue
        result = result (i == 1 || substr(name, i - 1, 1) ~ /[0-9_]/ ? toupper(letter) : letter)
    }
    return result
}

# The compiler would tell of it too, but in every file, and not where the line is.
function refuse(why) {
    print FILENAME ":" FNR ": " why > "/dev/stderr"
    exit 1
}

/^(#|\/\/|NAME_ONLY)/ || NF == 0 { next }
sub(/^ARCHIVE\(/, "") {
    sub(/,.*/, "")
    archives[++count] = $0
    table[tolower($0)] = capitalised($0)
    next
}
# The packs of the lower floors, and one that a form loads by itself: their ids stand in other headers.
$1 ~ /^(component|system|veltolib|billing)$/ { next }
!($1 in table) { refuse("there is no archive \"" $1 "\"") }
$2 !~ /^(set|image|sound)$/ { refuse("\"" $2 "\" should be set, image or sound") }
$3 !~ /^[A-Za-z][A-Za-z0-9_]*$/ { refuse("the name \"" $3 "\" should be a letter, then letters, digits or _") }
$4 !~ /^[0-9]+$/ { refuse($3 " needs a number behind it") }
listed[$1, $2, tolower($3)]++ { refuse($1 " has another " $2 " " $3) }
$3 == tolower($3) { next }  # small letters: without an accessor
{
    accessor = capitalised($3)
    if (tolower(accessor) == tolower(table[$1])) accessor = accessor "_"
    rows[$1, $2] = rows[$1, $2] toupper($2) "(" $3 ", " accessor ", " $4 ")\n"
}
END {
    for (i = 1; i <= count; i++) {
        archive = tolower(archives[i])
        images = rows[archive, "image"]
        if (images) images = "IMAGES\n" images "IMAGES_END\n"
        printf "TABLE(%s, %s)\n%s%s%sTABLE_END\n\n", table[archive], archives[i], rows[archive, "set"],
            rows[archive, "sound"], images
    }
}
