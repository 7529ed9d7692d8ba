/** What web pages call the parts around their text. A "sidebar" may be a part of it, set apart. */
const AROUND =
  /(?:^|\s)(?:(?:doc|site|page|top)?-?nav(?:bar|igation|header|footer|[-_](?:bar|table|header|footer))?|breadcrumbs?|pagination|pager|toc\d?|tocframe|(?:site|page)?-?footer)(?:\s|$)/i;
const ROLES = ['navigation', 'contentinfo', 'search'];

export const isAround = (name: string, { class: looks = '', id = '', role = '' }: Record<string, string>) =>
  ['nav', 'footer'].includes(name) ||
  ROLES.includes(role) ||
  (!/^(?:html|body)$/.test(name) && [looks, id].some((one) => AROUND.test(one)));

/** The way to the pages beside: "上一页", "下一篇：勾股定理", "Next:". */
const STEP =
  /^[\s<>«»‹›←→|[\]【】·]*(?:(?:[上下前后]一[页章节篇课讲]|[上下][页章篇])(?:\s*[:：].{0,60})?|返回(?:顶部|目录|首页|上[一]?[级页层])?|回到?(?:顶部|首页)|首页|目录|(?:next|prev(?:ious)?|up|home|contents|index)(?:\s*:)?)?[\s<>«»‹›←→|[\]【】·]*$/i;
const LONGEST_STEP = 100;
export const isStep = (text: string) => text.trim() !== '' && text.length < LONGEST_STEP && STEP.test(text);
