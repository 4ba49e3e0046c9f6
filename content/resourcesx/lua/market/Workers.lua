-- Those who would catch for others.
local Board, Jobs, Player, Popup, Words = require 'market/Board', require 'market/Jobs', require 'part/Player', require 'part/Popup', require 'part/Words'

local Workers = {
    side = Jobs.Worker, event = 'EmployeeListInfo', list = 'BeemployeList', publish = 'OFFER MY WORK',
    empty = 'Players who would catch for you will offer it here.',
    sorts = CS.ZqPublishBeemployeInfoSortType,
}

function Workers.New(view, page)
    return Board.New(view, page, Workers)
end

function Workers.Ask(target, index, sort)
    CS.Gate.Instance:DoGetPublishBeemployeInfo(target, index, sort)
end

function Workers.Entry(offer)
    local name = Words.Plain(offer.NickName)
    local function hire()
        Jobs.wanted = { role = offer.RoleGuid, name = name, target = offer.TargetId, wage = offer.PerPrice }
        Popup.Tip(('Asking %s…'):format(name))
        CS.Gate.Instance:DoApplyBeEmployePublish(offer.TargetId, offer.RoleGuid)
    end
    return {
        picture = 'UI/Icon/friends', title = ('%s catches %s'):format(name, Jobs.Fish(offer.TargetId)), price = offer.PerPrice,
        note = ('Score %s  ·  credit %d  ·  paid for each fish'):format(Words.Number(offer.FightVal), offer.CreditVal),
        first = offer.RoleGuid == Player.Avatar().Guid and { 'YOU' } or { 'HIRE', hire },
    }
end

return Workers
