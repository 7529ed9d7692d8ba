export { IconLab as default } from '@/components/account/IconLab';
