-- One side of the employment market, page by page. A side has: side, event, list (its field in the reply), sorts (its enumeration of them), empty, publish
-- (the button's label), Ask(target, index, sort) and Entry(record).
local Entry, Jobs, Lists, Popup, Views = require 'part/Entry', require 'market/Jobs', require 'Lists', require 'part/Popup', require 'Views'

local Board = {}
Board.__index = Board

local ALL = 0
local SORTS = { { 'NEWEST FIRST', 'BeginTime' }, { 'BY WAGE', 'PriceInc' }, { 'BY CREDIT', 'CreditInc' }, { 'BY SCORE', 'FightInc' } }

function Board.New(view, page, side)
    local self = setmetatable({ view = view, page = page, side = side, sort = 1, targets = { ALL, table.unpack(Jobs.Targets()) } }, Board)
    self.list = page:List('List', Entry.Fill, { empty = side.empty })
    self.tabs = page:Tabs('Tabs', Lists.Map(self.targets, function(id) return id == ALL and 'All fish' or Jobs.Fish(id) end), function() self:Turn(1) end)
    self.pager = page:Pager('Pager', function(number) self:Turn(number) end)
    page:OnClick('Sort', function()
        self.sort = self.sort % #SORTS + 1
        self:Turn(1)
    end)
    page:Button('Publish', side.publish, function() Views.Open(Views.Job, side.side, self.targets[self.tabs.number]) end)
    view:HearOn(self, { [side.event] = Board.OnPage })
    return self
end

function Board:Show()
    self:Turn(1)
end

function Board:Turn(number)
    self.number = number
    self.page:Write('Sort/Label', SORTS[self.sort][1])
    self.list:Reveal(1)
    self.view:Renew()
end

function Board:Fetch()
    self.side.Ask(self.targets[self.tabs.number], self.number - 1, self.side.sorts[SORTS[self.sort][2]])
end

function Board:OnPage(_, reply)
    if Popup.Refused(reply.Ret) then return end
    self.list:Show(Lists.Map(reply[self.side.list], self.side.Entry))
    self.pager:Show(reply.BeginIndex + 1, reply.TotalPage)
end

return Board
