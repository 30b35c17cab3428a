#include "app/ViewsLookup.h"
#include "contexts/Contexts.h"
#include "contexts/GameFlow.h"
#include "contexts/Plugins.h"
#include "platform/login/LoginService.h"
#include "popups/PopupRequests.h"
#include "ui/input/HandleViewInputSystem.h"

namespace game {

static const ViewInput input(ViewsLookup::FbConnectionPopupViewName, [](Contexts& contexts, HandleViewInputSystem& on) {
    on.OnClick(ViewsLookup::FbConnectionPopupView::CloseButton, [&] {
        ClosePopup(contexts.popup(), PopupAlias::FbConnection, {}, true);
        contexts.gameFlow().isShowFbConnectionPopup(false);
    });
    on.OnClick(ViewsLookup::FbConnectionPopupView::ConnectButton, [&] {
        LoginService& logins = *contexts.plugins().loginService();
        if (!logins.HasProfile(LoginType::Facebook)) logins.InitiateLogin({LoginType::Facebook}, true);
    });
});

}  // namespace game
