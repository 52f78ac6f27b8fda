#pragma once
#include "data/Record.h"

namespace game {

// A post that the game offers to share, from "FeedsConfig".
struct FeedDef {
    std::string id, type;
    std::string picture, name, caption, description, action, link;
    int targeted = 0;  // not 0: posted to one friend

    rt::Value feedParams() const {
        return rt::Value::object({{"name", name},
                                  {"caption", caption},
                                  {"picture", picture},
                                  {"link", link},
                                  {"description", description},
                                  {"action", action}});
    }
    static const rt::FieldList& fields();
};

}  // namespace game
