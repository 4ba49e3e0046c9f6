-- Bags that fill with the time spent at the tables. The game counts the time down; the servers say what is in them.
local Config, Goods, Player, Popup = require 'part/Config', require 'part/Goods', require 'part/Player', require 'part/Popup'

local LuckyBag = {}
LuckyBag.__index = LuckyBag

-- Commands of the scripts. Both are answered with "seconds played, bags opened, gold that was in this one".
local ASK, OPEN = 210, 211

local function send(command)
    Player.Avatar():OnCellExtend(command, '')
end

-- Tells what was in a bag, also if the player has left the table.
function LuckyBag.OnOpened(ret, command, answer)
    if command ~= OPEN or Popup.Refused(ret) then return end
    local opened, gold = answer:match(',(%d+),(%d+)')
    local bag = opened and Config.Rows(CS.Config_LuckyBag)[tonumber(opened)]
    if bag then Popup.Rewards({ { Goods.Gold, tonumber(gold) } }, bag.LuckyBagName) end
end

function LuckyBag.New(view)
    local self = setmetatable({ button = view:At('LuckyBag'), bags = Config.Rows(CS.Config_LuckyBag), waiting = 0 }, LuckyBag)
    self.button:SetActive('', false)
    self.button:SetActive('Dial', true)
    self.button:OnClick('', function()
        if self.waiting > 0 then return send(OPEN) end
        Popup.Tip('A bag of gold fills while you play. Open it when the time is up.')
    end)
    view:Hear('AvatarExtendCmdTask', function(_, ret, command, answer)
        if command ~= ASK and command ~= OPEN then return end
        if ret > 0 then CS.Requests.Refuse() else self:OnAnswer(answer) end
    end)
    -- The game says so when its count has reached another bag. For envelopes it names the gold that was spent.
    view:Listen(CS.EventTriggerType.NetGoldConsume, function(_, spent)
        if spent == 0 and view.is_shown and self.is_known then view:After(1, view.Renew) end
    end)
    return self
end

function LuckyBag:Fetch()
    send(ASK)
end

function LuckyBag:OnAnswer(answer)
    local played, opened = answer:match('(%d+),(%d+)')
    if not played then return end
    played, opened = tonumber(played), tonumber(opened)
    local button, next_bag, full = self.button, self.bags[opened + 1], 0
    for _, bag in ipairs(self.bags) do
        if bag.OnlineTime <= played then full = full + 1 end
    end
    self.is_known, self.waiting = true, full - opened
    button:SetActive('', next_bag)
    if not next_bag then return end
    button:Picture('Icon', next_bag.IconPath)
    button:Mark('Mark', self.waiting)
    button:Find('Icon', CS.Animator):Play(self.waiting > 0 and 'Ready' or 'Still')
    CS.NylEventTrigger.Diepatch(CS.EventTriggerType.InitLuckyBag, button:Find('Dial', CS.Image), button:Find('Label', CS.NylCountdown), played)
    -- The count to the next bag goes on unseen.
    button:Find('Label', CS.Text).Enabled = self.waiting == 0
    button:SetActive('Open', self.waiting > 0)
end

return LuckyBag
