-- What employers want to have caught.
local Board, Jobs, Player, Popup, Words = require 'market/Board', require 'market/Jobs', require 'part/Player', require 'part/Popup', require 'part/Words'

local Orders = {
    side = Jobs.Employer, event = 'EmployerListInfo', list = 'EmployerList', publish = 'POST AN ORDER',
    empty = 'Players who pay for catches will post their orders here.',
    sorts = CS.ZqPublishEmployerInfoSortType,
}

function Orders.New(view, page)
    return Board.New(view, page, Orders)
end

function Orders.Ask(target, index, sort)
    CS.Gate.Instance:DoGetPublishEmployerInfo(target, index, sort)
end

function Orders.Entry(order)
    local task, name = Jobs.Task(order.TargetId, order.TargetCount), Words.Plain(order.NickName)
    local facts = { 'For ' .. name, Words.Gold(order.PerPrice) .. ' gold each' }
    if order.NeedFight > 0 then facts[#facts + 1] = 'needs a gear score of ' .. Words.Number(order.NeedFight) end
    if order.NeedCredit > 0 then facts[#facts + 1] = 'needs credit ' .. order.NeedCredit end
    local function apply()
        Popup.Sure('Apply', ('Catch %s for %s? You can have one job at a time.'):format(task, name), 'APPLY', function()
            Popup.Tip(('Asking %s…'):format(name))
            Jobs.has_applied = true
            CS.Gate.Instance:DoApplyEmployerPublish(order.TargetId, order.OrderGuid)
            CS.Gate.Instance:DoGetMyBeemployeList()
        end)
    end
    return {
        fish = order.TargetId, title = 'Catch ' .. task, note = table.concat(facts, '  ·  '), price = order.PerPrice * order.TargetCount,
        first = Player.Is(order.RoleGuid) and { 'YOURS' } or { 'APPLY', apply },
    }
end

return Orders
