import { tour } from '../../tests/tour/tour'

tour({
  pay: { as: 'shopper', stored: () => ({ kelvoPayUrl: 'https://cashier.example/pay' }) },
})
