-- Another player's card, for every feature that shows players.
local Heads, Player = require 'part/Heads', require 'part/Player'

local PlayerCard = {
    buttons = {},
    -- Whose card is on its way.
    awaited = nil,
}

local FIELDS = {
    'Guid', 'Nick', 'HeroId', 'Level', 'FightScore', 'VipLv', 'IsOnline', 'CurSceneId', 'TeamGuid', 'TeamMemberCount', 'TeamMemberMax', 'HaveHome',
    'FamilyId', 'FamilyName', 'TitleId', 'IsFriend',
}

-- Asks the server, and opens with its answer. The picture is asked for first, to be there by then.
function PlayerCard.Open(guid)
    PlayerCard.awaited = { guid = guid }
    Heads.Of(guid)
    Player.Avatar():QueryRoleInfo(tostring(guid), CS.ZqQueryPlayerSource.ViewInfo)
end

-- The same by a name or a player's number. With "call", that gets the fields in place of the card. A search that finds nobody has no answer, so
-- all searches go this way: each takes the place of the one before.
function PlayerCard.Find(key, call)
    PlayerCard.awaited = { call = call }
    Player.Avatar():QueryRoleInfo(key, CS.ZqQueryPlayerSource.FirendQuery)
end

-- button: label, press(info) and, if it is not for everybody, when(info). The card closes before "press"; "info" has the fields above.
function PlayerCard.AddButton(button)
    table.insert(PlayerCard.buttons, button)
end

-- A copy of the answer, if it is the one that was asked for here, and who waits for it.
function PlayerCard.Take(source, record)
    local awaited = PlayerCard.awaited
    if not awaited or not record then return end
    if awaited.guid and awaited.guid ~= record.Guid or not awaited.guid and source ~= CS.ZqQueryPlayerSource.FirendQuery then return end
    local info = {}
    for _, field in ipairs(FIELDS) do info[field] = record[field] end
    PlayerCard.awaited = nil
    return info, awaited.call
end

return PlayerCard
