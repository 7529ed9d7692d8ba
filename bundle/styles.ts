import { StyleSheet } from 'react-native';

type Styles = Record<string, { font?: string }>;
const createNow = StyleSheet.create as (styles: Styles) => Styles;

/** The toolkit names seven fonts, and a browser tries each of them on every Chinese word, though none has any. */
const FONT = '14px -apple-system, latin, sans-serif';
const withOwnFont = (style = {}) =>
  'font' in style && style.font === '14px System' ? { ...style, font: FONT } : style;

/** The toolkit writes a module's styles into the page when it runs. This writes each when it is first used. */
function createWhenUsed(styles: Styles) {
  const made: Styles = {};
  for (const name of Object.keys(styles))
    Object.defineProperty(made, name, {
      enumerable: true,
      configurable: true,
      get() {
        const value = createNow({ [name]: withOwnFont(styles[name]) })[name];
        Object.defineProperty(made, name, { enumerable: true, value });
        return value;
      },
    });
  return made;
}
StyleSheet.create = createWhenUsed as typeof StyleSheet.create;
