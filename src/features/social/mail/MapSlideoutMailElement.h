#pragma once
#include "features/social/mail/MailBackground.h"
#include "runtime/controls/ScrollContainer.h"

namespace game {

// The mail list. If there are no letters, it shows a button to connect or to invite friends.
class MapSlideoutMailElement : public rt::Container {
public:
    static constexpr std::size_t MOST_MESSAGES = 100;

    void init(float placeholderWidth);
    void onInboxRefresh();

private:
    void addRow(const rt::Ref<class MailRowItem>&, float margin);

    MailBackground* _background = nullptr;
    rt::ScrollContainer* _list = nullptr;
};

}  // namespace game
