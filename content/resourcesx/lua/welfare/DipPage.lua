-- The lucky dip: a light runs round the prizes and comes to rest on the one that the servers have drawn.
local Goods, Player, Popup = require 'part/Goods', require 'part/Player', require 'part/Popup'
local Purse, Rewards, Words = require 'part/Purse', require 'welfare/Rewards', require 'part/Words'

local DipPage = {}
DipPage.__index = DipPage

local RING = { { -1, 1 }, { 0, 1 }, { 1, 1 }, { 1, 0 }, { 1, -1 }, { 0, -1 }, { -1, -1 }, { -1, 0 } }
local SPACING, ROUNDS, PAGE_SIZE = 220, 2, 5
local RUN_SECONDS, STEP_SECONDS = 3, 0.03

local function fill(cell, record)
    cell:Head('Head', record.HeadImgUrl)
    cell:WritePlain('Name', record.NickName)
    cell:Write('Time', Words.Ago(record.Timestamp))
    cell:Price('Gold', Goods.Gold, record.Reward)
end

function DipPage.New(view, part)
    local page = setmetatable({ view = view, part = part, slots = {}, prizes = {} }, DipPage)
    page.records = part:List('Records', fill, { empty = 'Players who draw gold will appear here.' })
    page.pager = part:Pager('Pager', function(number) page:AskForRecords(number) end)
    view:Hear('FetchDailyLuckyDipInfo', function(_, prizes) page:OnPrizes(prizes) end)
    view:Hear('FetchKoiRecords', function(_, start, records) page:OnRecords(start, records) end)
    view:Hear('DailyLuckyDip', function(_, index) page:OnDrawn(index) end)
    return page
end

function DipPage:Ask()
    Player.Avatar():OnFetchDailyLuckyDipInfo()
    if not self.won then self:AskForRecords(1) end
end

-- One more than a page holds tells whether another follows.
function DipPage:AskForRecords(number)
    Player.Avatar():OnFetchKoiRecords((number - 1) * PAGE_SIZE, PAGE_SIZE + 1)
end

function DipPage:OnRecords(start, records)
    local rows = {}
    for _, record in ipairs(records) do
        if #rows < PAGE_SIZE then rows[#rows + 1] = record:Clone() end
    end
    self.records:Show(rows)
    self.pager:Show(start // PAGE_SIZE + 1, #records > PAGE_SIZE)
end

function DipPage:OnPrizes(prizes)
    self.prizes = {}
    for _, prize in ipairs(prizes) do self.prizes[#self.prizes + 1] = { prize.ItemId, prize.ItemNum, index = prize.Index } end
    for number, place in ipairs(RING) do
        local slot, prize = self.slots[number] or self.part:Copy('Board/Slot', 'Slot' .. number), self.prizes[number] or {}
        self.slots[number] = slot
        slot.root:SetAnchPos(place[1] * SPACING, place[2] * SPACING)
        slot:Item('', prize[1], prize[2])
    end
    self:Show()
end

function DipPage:Show()
    local is_known = Rewards.data and #self.prizes > 0
    local can_draw = is_known and Rewards.CanDraw()
    local label = not is_known and '…' or (can_draw or self.won) and 'DRAW' or 'TOMORROW'
    self.part:Button('Board/Draw', label, can_draw and function() Player.Avatar():OnDailyLuckyDip() end)
end

function DipPage:OnDrawn(index)
    for number, prize in ipairs(self.prizes) do
        if prize.index == index then
            self.won = prize
            Purse.HoldBack(prize)
            self:Run(ROUNDS * #RING + number)
        end
    end
end

-- By the clock and not by steps, so that slow frames do not make it last longer.
function DipPage:Run(last)
    local began, timer = Time.Now, nil
    timer = self.view:Every(STEP_SECONDS, function()
        local share = math.min(1, (Time.Now - began) / RUN_SECONDS)
        self:Light(math.ceil(last * (1 - (1 - share) ^ 2.5)))
        if share < 1 then return end
        self.view:StopTimer(timer)
        self:Finish()
        self:AskForRecords(1)
    end)
end

function DipPage:Light(step)
    for number, slot in ipairs(self.slots) do
        local is_lit = number == (step - 1) % #RING + 1
        slot:SetActive('Chosen', is_lit)
        slot.root:SetScale(is_lit and 1.08 or 1, is_lit and 1.08 or 1, 1)
    end
end

-- Also for a player who does not wait.
function DipPage:Finish()
    local won = self.won
    if not won then return end
    self.won = nil
    Purse.HoldBack()
    self:Show()
    Popup.Rewards({ won }, 'Lucky you')
end

return DipPage
