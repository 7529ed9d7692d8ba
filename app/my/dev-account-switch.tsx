export { DevAccountSwitch as default } from '@/components/account/DevAccountSwitch';
