import type { HtmlFrameProps } from './HtmlFrame';

/** Without it, a link to a place within the page would open the app in the frame. */
const OWN_ADDRESS = '<base href="about:srcdoc">';

/** It runs nothing, shares no origin with the app, and the browser's way back doesn't lead through it. */
export const HtmlFrame = ({ html, label, color, onLoad }: HtmlFrameProps) => (
  <iframe
    title={label}
    sandbox=""
    srcDoc={html.replace('<head>', `<head>${OWN_ADDRESS}`)}
    onLoad={onLoad}
    style={{ flex: 1, minHeight: 0, border: 'none', background: color }}
  />
);
