import type { HtmlPageProps } from './HtmlPage';

/** Without it, a link to a place within the page would open the app in the frame. */
const OWN_ADDRESS = '<base href="about:srcdoc">';

/**
 * The same in a frame that runs nothing and shares no origin with the app. Each page has a frame of its own, so that
 * the browser's way back doesn't lead through them.
 */
export const HtmlPage = ({ html, label, color }: HtmlPageProps) => (
  <iframe
    key={html}
    title={label}
    sandbox=""
    srcDoc={html.replace('<head>', `<head>${OWN_ADDRESS}`)}
    style={{ flex: 1, minHeight: 0, border: 'none', background: color }}
  />
);
