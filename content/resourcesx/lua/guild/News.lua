-- What waits for the player in his guild.
local Lists, Places, Player, Popup = require 'Lists', require 'Places', require 'part/Player', require 'part/Popup'

local News = {}

function News.Forget()
    -- The ids of the applications without an answer, and how many lines each member has written.
    News.applications, News.unread = {}, {}
    -- The guilds to which the player has applied himself, and those whose replies are awaited.
    News.applied, News.asked = {}, {}
    News.Show()
end

-- The replies do not name their guilds, but come in their order.
function News.OnApplied(ret)
    local guild = table.remove(News.asked, 1)
    if ret == 0 and guild then
        News.applied[guild] = true
        Popup.Tip('Your application has been sent.')
    end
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
