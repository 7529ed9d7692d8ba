/** What marks up a text: "a<b and c>d" has none, nor has "List<String>". */
export const TAG = new RegExp(
  [
    '</?(?:a|abbr|b|big|blockquote|br|center|code|d[dlt]|del|details|div|em|fig(?:ure|caption)|font|h[1-6r]|i|img|ins|kbd|li',
    '|mark|ol|p|picture|pre|s|samp|section|small|source|span|strong|sub|summary|sup|table|t(?:body|d|foot|h|head|r)|u|ul|video)',
    `(?:\\s+[\\w:-]+\\s*=\\s*(?:"[^"<]*"|'[^'<]*'|[^\\s"'<>]+))*\\s*/?>`,
  ].join(''),
  'gi',
);
