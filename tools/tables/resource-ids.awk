# The ids of the game's pictures, sprite sets and sounds, made from content/resources.txt by every build that needs it:
# the constant, its accessor in the table, the id. game/R.h makes the tables from these lines.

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

/^#/ || NF == 0 { next }
# The packs of the lower floors, and one that a form loads by itself: their ids stand in other headers.
$1 ~ /^(component|system|veltolib|billing)$/ { next }
!($1 in table) { table[$1] = capitalised($1); archives[++count] = $1 }
$3 == tolower($3) { next }  # small letters: without an accessor
{
    accessor = capitalised($3)
    if (tolower(accessor) == tolower(table[$1])) accessor = accessor "_"
    rows[$1, $2] = rows[$1, $2] toupper($2) "(" $3 ", " accessor ", " $4 ")\n"
}
END {
    for (i = 1; i <= count; i++) {
        archive = archives[i]
        images = rows[archive, "image"]
        if (images) images = "IMAGES\n" images "IMAGES_END\n"
        printf "TABLE(%s, %s)\n%s%s%sTABLE_END\n\n", table[archive], toupper(archive), rows[archive, "set"],
            rows[archive, "sound"], images
    }
}
