-- Writes an order or an offer. It comes with the side, perhaps a fish, and the worker who is to be asked as soon as the order stands.
local Config, Goods, Jobs = require 'part/Config', require 'part/Goods', require 'market/Jobs'
local Lists, Player, Popup, Window = require 'Lists', require 'part/Player', require 'part/Popup', require 'part/Window'

local JobView = {}

local WIDTH, ORDER_HEIGHT, OFFER_HEIGHT = 1240, 880, 530
local FIRST_COUNT, WAGE_OF_MULTIPLE, MOST_SCORE, MOST_CREDIT, I_CHOOSE = 5, 20, 100000, 100, 2

function JobView:OnInit()
    local function changed() self:ShowTotal() end
    self.panel, self.targets = Window.New(self), Jobs.Targets()
    self.fish = self.panel:Tabs('Fish', Lists.Map(self.targets, Jobs.Fish), function(number)
        self.wage:SetRange(1, Config.Constant('MostWage'), WAGE_OF_MULTIPLE * CS.Config_MonsterBasis.GetData(self.targets[number]).MinMultiple, 10)
    end)
    self.wage, self.count = self.panel:Amount('Wage/Amount', changed, true), self.panel:Amount('Terms/Count/Amount', changed)
    self.score, self.credit = self.panel:Amount('Terms/Score/Amount'), self.panel:Amount('Terms/Credit/Amount')
    self.start = self.panel:Tabs('Terms/Start', { 'Anyone may start', 'I choose who' })
end

function JobView:OnShow(side, target, worker)
    local is_order = side == Jobs.Employer
    self.is_order, self.worker = is_order, worker and worker.target == target and worker or nil
    self.panel.root:SetSize(WIDTH, is_order and ORDER_HEIGHT or OFFER_HEIGHT)
    self.panel:Write('Ribbon/Title', is_order and 'Post an order' or 'Offer my work')
    self.panel:Write('About', not is_order and 'An employer who wants you asks first. You are paid for each fish when the job ends.'
        or ('What %s catches counts for your tasks.\nYou pay now, and get back what is not earned.'):format(self.worker and worker.name or 'a worker'))
    self.panel:SetActive('Terms', is_order)
    self.panel:SetActive('Total', is_order)
    self.panel:Find('Confirm'):SetAnchPos(is_order and 230 or 0, 48)
    self.panel:Button('Confirm', is_order and 'POST' or 'OFFER', function() self:Publish() end)
    self.count:SetRange(1, Config.Constant('MostCatches'), FIRST_COUNT)
    self.score:SetRange(0, MOST_SCORE, 0, 50)
    self.credit:SetRange(0, MOST_CREDIT)
    self.start:Show(self.worker and I_CHOOSE or 1)
    local chosen = 1
    for number, id in ipairs(self.targets) do
        if id == target then chosen = number end
    end
    self.fish:Choose(chosen)
    if self.worker then self.wage:Set(worker.wage) end
end

function JobView:ShowTotal()
    self.panel:Price('Total', Goods.Gold, self.wage.value * self.count.value, Player.Avatar().GambleGold)
end

function JobView:Publish()
    local gate, target, worker = CS.Gate.Instance, self.targets[self.fish.number], self.worker
    if self.is_order and Popup.Lacks(Goods.Gold, self.wage.value * self.count.value) then return end
    self:Close()
    if not self.is_order then
        gate:DoBeemployePublish(target, self.wage.value)
        return gate:DoGetMyBeemployeList()
    end
    gate:DoEmployerPublish(target, self.count.value, self.score.value, self.credit.value, self.wage.value, self.start.number == I_CHOOSE)
    if not worker or worker.target ~= target then return end
    worker.has_order = true
    Popup.Tip(('Asking %s…'):format(worker.name))
    gate:DoApplyBeEmployePublish(target, worker.role)
end

return JobView
