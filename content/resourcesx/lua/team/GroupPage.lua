-- The gold group: who gets which share, and who has paid a deposit on what.
local Bids, Config, Goods, Lists, Player = require 'team/Bids', require 'part/Config', require 'part/Goods', require 'Lists', require 'part/Player'
local Popup, Team, Views, Words = require 'part/Popup', require 'team/Team', require 'Views', require 'part/Words'

local GroupPage = {}
GroupPage.__index = GroupPage

local MOST_POWER = 1000000

local function given_away(team)
    local sum = 0
    for _, member in pairs(team.m_Members) do sum = sum + member.m_GroupMemberData.IncomeRatio end
    return sum
end

local function fill_share(cell, member)
    local team, is_captain = Team.Own()
    if not team then return end
    local ratio, rest = member.m_GroupMemberData.IncomeRatio, 100 - given_away(team)
    local share = ratio + rest // team.m_Members.Count .. '%'
    Team.Head(cell, 'Head', member.Guid, member.Level, member.Guid == team.m_CaptainGuid)
    cell:WritePlain('Name', member.Nickname)
    cell:Write('About', ('<color=#ffe27a>%s</color>%s'):format(share, ratio > 0 and (' with %d%% extra'):format(ratio) or ' of the gold'))
    Team.Offer(cell, 'Change', 'CHANGE', is_captain and not team.m_IncomeAllocDefalut and function()
        Popup.Number({
            title = 'Extra share', message = 'The percent that ' .. Team.NameOf(team, member.Guid) .. ' gets first. The rest is shared evenly.',
            text = ratio, least = 0, most = ratio + rest,
        }, function(percent) Player.Avatar():GroupIncomeRatioSet(member.Guid, percent) end)
    end)
end

local function fill_bid(cell, team, item, view)
    local avatar, is_open = Player.Avatar(), Bids.IsOpenToSelf(item)
    local can_press = is_open and not Bids.Rest(item, view, view.Fill)
    cell:Write('About', item.FinalOwner == 0 and 'Up for bids now' or Team.NameOf(team, item.FinalOwner) .. ' bids ' .. Words.Gold(item.FinalPrice))
    Team.Offer(cell, 'Pass', 'PASS', can_press and function() avatar:GroupGiveUpBidItem(item.ItemGuid) end)
    cell:Button('Pay', is_open and 'BID ' .. Words.Gold(Bids.PriceAfter(item, 1)) or Bids.HasPassed(item) and 'PASSED' or 'LEADING',
        can_press and function() avatar:GroupBidItem(item.ItemGuid, 1) end)
end

local function fill_deposit(cell, team, id)
    local avatar, lords, names = Player.Avatar(), Team.Copy(team.m_DepostitItems)[id] or {}, {}
    for _, guid in ipairs(lords) do names[#names + 1] = Team.NameOf(team, guid) end
    cell:Write('About', #names > 0 and 'First: ' .. table.concat(names, ', ') or 'No deposit yet')
    cell:SetActive('Pass', false)
    local why_not = Lists.Holds(lords, avatar.Guid) and 'PAID' or #names >= team.m_LordCount and 'TAKEN'
    cell:Button('Pay', why_not or 'DEPOSIT', not why_not and function()
        local deposit = Config.Constant('GroupDeposit')
        if Popup.Lacks(Goods.Gold, deposit) then return end
        local terms = 'Lay down %s gold to bid first on %s? You get it back when the item has had its turn, or when you leave.'
        Popup.Sure('Deposit', terms:format(Words.Gold(deposit), Goods.Of(id).title), 'PAY', function()
            avatar:GroupBossSelectDeposite { id }
        end)
    end)
end

local function fill_loot(cell, drop, view)
    local team = Team.Own()
    if not team then return end
    local item = Bids.Current(team.BidItems)
    cell:Item('Item', drop.ItemId, drop.Count)
    cell:Write('Name', Goods.Of(drop.ItemId).title)
    if item and item.ItemId == drop.ItemId then fill_bid(cell, team, item, view) else fill_deposit(cell, team, drop.ItemId) end
end

local function fill_rules(bar, team, is_captain)
    local power, is_even, lords = team.m_FightScoreLimit, team.m_IncomeAllocDefalut, team.m_LordCount
    local function set(...) Player.Avatar():GroupBossCaptainSet(...) end
    bar:Button('Even', is_even and 'SHARES: EVEN' or 'SHARES: BY CAPTAIN', is_captain and function() set(power, not is_even, lords) end)
    bar:Button('Power', power > 0 and 'STRENGTH: ' .. Words.Number(power) or 'STRENGTH: ANY', is_captain and function()
        Popup.Number({ title = 'Strength', message = 'The least strength of a new member.', text = power, least = 0, most = MOST_POWER },
            function(least) set(least, is_even, lords) end)
    end)
    bar:Button('Lords', 'DEPOSITS PER ITEM: ' .. lords, is_captain and function()
        Popup.Number({ title = 'Deposits', message = 'How many may pay a deposit on one item.', text = lords, least = 0, most = Team.PLACES },
            function(most) set(power, is_even, most) end)
    end)
end

function GroupPage.New(view, part)
    part:Button('Group/Desk', 'BID DESK', function() Views.Open(Views.BidDesk) end)
    local loot = part:List('Group/Loot', function(cell, drop) fill_loot(cell, drop, view) end)
    return setmetatable({ part = part, shares = part:List('Group/Shares', fill_share), loot = loot }, GroupPage)
end

function GroupPage:Fill(team, is_captain)
    local part = self.part
    part:SetActive('Offer', not team.m_IsGroup)
    part:SetActive('Group', team.m_IsGroup)
    part:Button('Offer/Form', is_captain and 'BECOME A GOLD GROUP' or 'THE CAPTAIN DECIDES', is_captain and function()
        Popup.Sure('Gold group', 'Your team will stay a gold group until it breaks up.', 'CHANGE', function() Player.Avatar():TeamChangeToGroup() end)
    end)
    if not team.m_IsGroup then return end
    part:Write('Group/Terms', ('Purple from %s gold, orange from %s'):format(Words.Gold(team.m_PurplePriceLimit), Words.Gold(team.m_OrangePriceLimit)))
    part:Mark('Group/Desk/Mark', Bids.Current(team.BidItems) ~= nil)
    fill_rules(part:At('Group/Rules'), team, is_captain)
    self.shares:Show(Team.Members(team))
    self.loot:Show(CS.Config_DropUnit.GetData(Bids.LOOT).DropItemList.DropItem)
end

return GroupPage
