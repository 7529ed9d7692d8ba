/** Only pages of the web are opened: any other address could run in the app, or read the phone's files. */
export function webAddress(text: string | null | undefined) {
  const address = text?.trim() ?? '';
  return /^https?:\/\/\S/i.test(address) ? address : null;
}
