local Popup, Words = require 'part/Popup', require 'part/Words'
local Player = require 'part/Player'

local HallPage = {}
HallPage.__index = HallPage

local FACTS = { 'President', 'Members', 'Wealth', 'You have given', 'Open to' }
local FOR_THE_PRESIDENT = { ['About/Limit'] = 'OPEN TO…', ['Notice/Edit'] = 'EDIT', ['Motto/Edit'] = 'EDIT' }

local function highest_vip()
    local highest = 0
    for _, row in pairs(CS.Config_Vip.Datas) do highest = math.max(highest, row.VipLv) end
    return highest
end

function HallPage.New(view, part)
    local self = setmetatable({ view = view, part = part, facts = {} }, HallPage)
    for number, name in ipairs(FACTS) do
        self.facts[number] = part:Copy('About/Facts/Fact', 'Fact' .. number)
        self.facts[number]:Write('Name', name)
    end
    -- There is nothing to change before it has come.
    for path, label in pairs(FOR_THE_PRESIDENT) do part:Button(path, label) end
    part:Button('About/Leave', 'LEAVE', function()
        local follows = view:IsPresident() and ' Another member will lead it; without one it closes.' or ''
        Popup.Sure('Leave guild', 'What you have given stays with the guild.' .. follows, 'LEAVE', function() Player.Avatar():OnLeaveGuild() end)
    end)
    view:HearOn(self, { SummaryGuildTask = self.OnSummary })
    return self
end

function HallPage:Show()
    for path in pairs(FOR_THE_PRESIDENT) do self.part:SetActive(path, self.view:IsPresident()) end
end

function HallPage:Fetch()
    Player.Avatar():OnSummaryGuild(self.view.guild)
end

function HallPage:OnSummary(given, president, members, most, notice, motto, vip, wealth, name)
    local avatar = Player.Avatar()
    self.part:WritePlain('About/Name', name)
    local values = { president, members .. ' of ' .. most, Words.Gold(wealth), Words.Gold(given), vip > 0 and 'VIP ' .. vip .. ' and up' or 'Everybody' }
    for number, value in ipairs(values) do self.facts[number]:WritePlain('Value', value) end
    self:ShowText('Notice', notice, avatar.OnEditGuildNotice)
    self:ShowText('Motto', motto, avatar.OnEditGuildDeclaration)
    self.part:Button('About/Limit', 'OPEN TO…', function()
        local question = { title = 'Open to', message = 'The VIP level that new members need; 0 for none', least = 0, most = highest_vip(), text = vip }
        Popup.Number(question, function(level) avatar:OnSetGuildVipLimit(level) end)
    end)
end

function HallPage:ShowText(card, text, edit)
    self.part:WritePlain(card .. '/Words', text ~= '' and text or 'Nothing has been written yet.')
    self.part:Button(card .. '/Edit', 'EDIT', function()
        Popup.Text({ title = card, text = text, limit = 120, may_be_empty = true, button = 'SAVE' }, function(new) edit(Player.Avatar(), new) end)
    end)
end

return HallPage
