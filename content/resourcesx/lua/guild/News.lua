-- What waits for the player in his guild.
local Lists, Places, Player, Popup = require 'Lists', require 'Places', require 'part/Player', require 'part/Popup'

local News = {}

function News.Forget()
    -- The ids of the applications without an answer, and how many lines each member has written.
    News.applications, News.unread = {}, {}
    -- The guilds to which the player has applied himself, and the one whose reply is awaited.
    News.applied, News.asked = {}, nil
    News.Show()
end

-- The reply does not name its guild.
function News.OnApplied(ret)
    if ret == 0 and News.asked then
        News.applied[News.asked] = true
        Popup.Tip('Your application has been sent.')
    end
    News.asked = nil
end

function News.Applications()
    local avatar, count = Player.Avatar(), Lists.Count(News.applications)
    return count > 0 and avatar and Player.Is(avatar.GuildPresident) and count or 0
end

function News.Lines()
    local count = 0
    for _, lines in pairs(News.unread) do count = count + lines end
    return count
end

function News.Show()
    Places.SetNews('Guild', News.Applications() + News.Lines())
end

News.Forget()

return News
