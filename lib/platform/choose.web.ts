/** The toolkit's alert shows nothing in a browser. */
export { ask as choose } from './questions';
