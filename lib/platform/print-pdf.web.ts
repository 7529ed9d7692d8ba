import type { printPdf as printOnPhone } from './print-pdf';

/** A browser prints by a dialog of its own, which also keeps a PDF. The frame may open it, and runs nothing. */
export const printPdf: typeof printOnPhone = (html, filename) =>
  new Promise((resolve, reject) => {
    const frame = document.createElement('iframe');
    frame.setAttribute('sandbox', 'allow-same-origin allow-modals');
    frame.style.cssText = 'position: fixed; width: 960px; height: 540px; left: -9999px; border: none';
    frame.srcdoc = html;
    const print = () => {
      clearTimeout(waited);
      frame.onload = null;
      const { title } = document;
      // The dialog takes the file's name from the title of the page.
      document.title = filename.replace(/\.pdf$/, '');
      try {
        frame.contentWindow?.print();
        resolve(null);
      } catch (error) {
        reject(error);
      }
      document.title = title;
      // Some browsers go on reading it while the dialog is open.
      setTimeout(() => frame.remove(), 60_000);
    };
    frame.onload = print;
    // A picture that never comes holds back no page.
    const waited = setTimeout(print, 10_000);
    document.body.append(frame);
  });
