/** Shows a sheet of the phone itself: a picker, a camera, where to share or save something. */
export { takeTurn as showPhoneSheet } from '@/lib/turns';
