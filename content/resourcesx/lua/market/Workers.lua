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
    local name, is_own = Words.Plain(offer.NickName), Player.Is(offer.RoleGuid)
    local function hire()
        Jobs.wanted = { role = offer.RoleGuid, name = name, target = offer.TargetId, wage = offer.PerPrice }
        Popup.Tip(('Asking %s…'):format(name))
        CS.Gate.Instance:DoApplyBeEmployePublish(offer.TargetId, offer.RoleGuid)
    end
    return {
        fish = offer.TargetId, price = offer.PerPrice,
        title = ('%s catches %s%s'):format(name, Jobs.Fish(offer.TargetId), is_own and '' or ' for your tasks'),
        note = ('Score %s  ·  credit %d  ·  paid for each fish'):format(Words.Number(offer.FightVal), offer.CreditVal),
        first = is_own and { 'YOU' } or { 'HIRE', hire },
    }
end

return Workers
