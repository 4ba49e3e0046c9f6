local Goods, Words = require 'part/Goods', require 'part/Words'
local Player = require 'part/Player'

local NewsPage = {}
NewsPage.__index = NewsPage

local PAGE, MOST = 50, 500

function NewsPage.New(view, part)
    local self = setmetatable({ view = view, part = part, entries = {} }, NewsPage)
    self.list = part:List('List', function(cell, entry) self:Fill(cell, entry) end, { empty = 'Nothing has happened yet.' })
    view:HearOn(self, { PushGuildDynamicMsgTask = self.Add, DynamicMsgGuildTask = self.OnPage })
    return self
end

function NewsPage:Show()
    self.entries, self.oldest = {}, nil
end

function NewsPage:Fetch()
    Player.Avatar():OnGetDynamicMsg(0, PAGE)
    -- The application that was answered last may stand further back.
    if self.answered then Player.Avatar():OnGetDynamicMsg(self.answered + 1, PAGE) end
    self.answered = nil
end

function NewsPage:OnPage(records)
    local oldest, count = self.oldest, records.Count
    -- Only the page that goes furthest back tells whether there are more.
    if not oldest or count == 0 or records[count - 1].MsgId <= oldest then self.has_older = count == PAGE end
    self:Add(records)
end

-- First the applications that wait, then the newest.
local function by_urgency(a, b)
    if a.waits ~= b.waits then return a.waits end
    return a.id > b.id
end

function NewsPage:Add(records)
    for _, record in ipairs(records) do
        self.entries[record.MsgId] = {
            id = record.MsgId, text = record.Text, time = record.Timestamp, item = record.ItemId, count = record.ItemCount,
            waits = record.Type == CS.GuildDynamicMsgType.Apply.Value and not record.Operated,
        }
    end
    local rows = {}
    for id, entry in pairs(self.entries) do
        rows[#rows + 1] = entry
        self.oldest = math.min(self.oldest or id, id)
    end
    table.sort(rows, by_urgency)
    while #rows > MOST do self.entries[table.remove(rows).id] = nil end
    self.list:Show(rows)
    self.part:Button('Older', 'EARLIER NEWS', self.has_older and #rows < MOST and function() Player.Avatar():OnGetDynamicMsg(self.oldest, PAGE) end)
end

function NewsPage:Fill(cell, entry)
    local decides, thing = entry.waits and self.view:IsPresident(), entry.item ~= 0
    cell:WritePlain('Words', thing and ('%s %s × %s'):format(entry.text, Words.Number(entry.count), Goods.Of(entry.item).name) or entry.text)
    cell:Write('Time', Words.Ago(entry.time))
    cell:SetActive('Item', thing)
    if thing then cell:Item('Item', entry.item) end
    for name, agrees in pairs { Accept = true, Refuse = false } do
        cell:SetActive(name, decides)
        cell:Button(name, name:upper(), function()
            self.answered = entry.id
            Player.Avatar():OnApplyAnswer(entry.id, agrees)
        end)
    end
end

return NewsPage
