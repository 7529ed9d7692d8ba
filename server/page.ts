/** As HTML that says the same. */
export const escaped = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('"', '&quot;');

/** A plain page. `head` and `actions` are HTML, everything else is text. */
export const page = ({ title = '', text = '', head = '', actions = '', kind = 'notice' }) => `<!DOCTYPE html>
<html lang="zh-CN">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>${escaped(title)}</title>
    <link rel="stylesheet" href="/legal/page.css" />
    ${head}
  </head>
  <body class="${kind}">
    <h1>${escaped(title)}</h1>
    <p>${escaped(text)}</p>
    ${actions}
  </body>
</html>
`;
