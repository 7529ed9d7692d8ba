export { showNativeDialog as choose } from './native-dialog';
