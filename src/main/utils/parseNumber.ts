export { getSeparators, parseLocaleNumber } from '../../shared/parseNumber'
