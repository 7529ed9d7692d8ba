/** How much there is to draw on. */
export { useWindowDimensions as useWindow } from 'react-native';
