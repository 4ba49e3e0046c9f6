-- A "List" and a "Pager" for records that the server gives out from a start on, without saying how many there are.
local Entry = require 'part/Entry'

local Ledger = {}
Ledger.__index = Ledger

local PAGE_SIZE = 20

-- The Fetch of the view, or of its page, has to call that of the ledger.
function Ledger.New(view, page)
    local ledger = setmetatable({ view = view, page = page, list = page:List('List', Entry.Fill) }, Ledger)
    ledger.pager = page:Pager('Pager', function(number) ledger:Turn(number) end)
    ledger.pager:SetNeeded(false, page:Find('List'))
    return ledger
end

-- ask(start, count) sends the request; "empty" says what will come here.
function Ledger:Open(ask, empty)
    self.ask, self.empty = ask, empty
    self.list:Show({}, '')
    self:Turn(1)
end

function Ledger:Turn(number)
    self.start = (number - 1) * PAGE_SIZE
    self.list:Reveal(1)
    self.view:Renew()
end

-- One more than is shown tells whether another page follows.
function Ledger:Fetch()
    self.ask(self.start, PAGE_SIZE + 1)
end

function Ledger:Show(start, entries)
    local has_more = #entries > PAGE_SIZE
    entries[PAGE_SIZE + 1] = nil
    self.pager:SetNeeded(has_more or start > 0, self.page:Find('List'))
    self.list:Show(entries, self.empty)
    self.pager:Show(start // PAGE_SIZE + 1, has_more)
end

return Ledger
