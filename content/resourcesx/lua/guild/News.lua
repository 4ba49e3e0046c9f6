-- What waits for the player in his guild.
local Places = require 'Places'

local News = {}

function News.Forget()
    -- The ids of the applications without an answer, and how many lines each member has written.
    News.applications, News.unread = {}, {}
    News.Show()
end

function News.Applications()
    local avatar, count = CS.Gate.Instance.PlayerAvatar, 0
    for _ in pairs(News.applications) do count = count + 1 end
    return count > 0 and avatar and avatar.GuildPresident == avatar.Guid and count or 0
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
