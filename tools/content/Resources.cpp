/*
 * Turns the lines of a resource list into records, in the order of the list. Each line names an
 * archive, a kind, a name and an id; then an image may name another picture, and everything else
 * goes on to ReadLook. An id may appear once for each archive and kind.
 */
#include "tools/content/Resources.h"

#include <map>
#include <tuple>

namespace tarnwick::content {
namespace {

void ReadSize(Source& source, Resource::Look& look) {
    const std::string word = source.Word();
    const size_t cross = word.find('x');
    if (cross == std::string::npos) source.Fail("a size looks like 24x16");
    look.width = source.ToNumber(word.substr(0, cross));
    look.height = source.ToNumber(word.substr(cross + 1));
    if (look.width < 1 || look.height < 1) source.Fail("nothing has the size " + word);
}

Resource::Look ReadLook(Source& source, const std::string& kind) {
    Resource::Look look;
    // Sounds have no size, so width and height stay 0.
    if (kind == "sound") return look;
    if (kind == "set") look.frames = source.Number();
    ReadSize(source, look);
    // The options are tried in this order, so a line has to give them in it.
    if (source.Accept("at")) look.x = source.Number(), look.y = source.Number();
    for (const char* parts : {"nine-layers", "three-layers"})
        if (source.Accept(parts)) look.parts = parts;
    if (source.Accept("layers")) look.layers = source.Number();
    return look;
}

}  // namespace

std::vector<Resource> ReadResources(Source source) {
    std::vector<Resource> resources;
    std::map<std::tuple<std::string, std::string, int32_t>, std::string> names;
    while (source.NextLine()) {
        Resource resource;
        resource.archive = source.Word();
        resource.kind = source.Word();
        resource.name = InSmallLetters(source.Word());
        resource.id = source.Number();
        // try_emplace keeps the first name, so the message can tell both.
        const auto [first, isNew] =
            names.try_emplace({resource.archive, resource.kind, resource.id}, resource.name);
        if (!isNew) source.Fail(resource.name + " has the number of " + first->second);
        if (resource.kind == "image" && source.Accept("as"))
            resource.as = source.Word();
        else
            resource.look = ReadLook(source, resource.kind);
        resources.push_back(std::move(resource));
    }
    return resources;
}

}  // namespace tarnwick::content
