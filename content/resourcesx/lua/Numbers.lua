local Numbers = {}

-- 1284500 as "1,284,500".
function Numbers.Group(value)
    local text = ('%d'):format(value):reverse():gsub('(%d%d%d)', '%1,'):reverse()
    return (text:gsub('^(%-?),', '%1'))
end

return Numbers
