-- The pictures of other players, by their guid. Contacts, teams and visitors come without one, so the server is asked, once for each player.
local Player = require 'part/Player'

local Heads = {}

local SOURCE = CS.ZqQueryPlayerSource.ViewInfo.Value

local photos = {}
-- The guid that each head waits for.
local waiting = setmetatable({}, { __mode = 'k' })

-- Empty until the answer has come.
function Heads.Of(guid)
    local seen = CS.Gate.Instance:FindEntity(guid)
    if seen then photos[guid] = seen.Photo end
    if not photos[guid] and Player.Avatar() then
        photos[guid] = ''
        Player.Avatar():OnQueryRole(tostring(guid), SOURCE)
    end
    return photos[guid] or ''
end

-- Has the part show that player's picture when it comes; nobody's without a guid, as a recycled cell needs it.
function Heads.Await(head, guid)
    waiting[head] = guid
end

function Heads.Take(source, records)
    if source ~= SOURCE then return end
    for _, record in ipairs(records) do
        photos[record.RoleGuid] = record.HeadImgUrl
        for head, guid in pairs(waiting) do
            if guid == record.RoleGuid and exists(head.root) then CS.NylLuaUtils.CreateSprite(record.HeadImgUrl, head:Find('', CS.Image), nil) end
        end
    end
end

return Heads
