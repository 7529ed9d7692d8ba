export { ColorSystemPage as default } from '@/components/account/ColorSystemPage';
